import { paged, post } from '../operation'
import type { Params } from '../params'
import { TIME } from '../records/attendance'
import { mayAnswer, type Feedback } from '../records/feedback'
import { attachedFiles, fileUrls } from '../records/files'
import { companyOf, currentPerson, isAdministrator } from '../records/people'
import { Refusal } from '../refusal'
import { one, type State } from '../state'

export const feedback = [
  post('v2/app/serviceOrder/storeFeedback', ({ state, user, params }) => {
    const person = currentPerson(state, user)
    state.add<Feedback>(state.feedback, {
      userId: user.id,
      companyId: person ? companyOf(state, person).id : 0,
      type: params.text('type_name'),
      content: params.text('content'),
      fileIds: attachedFiles(state, params),
      expenseId: params.number('expense_id', 0),
      sentAt: state.now().format(TIME),
    })
  }),

  post('v2/app/serviceOrder/feedback', ({ state, user, params }) =>
    rows(state, params, ({ userId }) => userId === user.id)),

  post('v2/app/serviceOrder/managerFeedback', ({ state, person, params }) => {
    if (!isAdministrator(person)) throw new Refusal('您没有查看意见箱的权限')
    return rows(state, params, feedback => mayAnswer(state, person, feedback))
  }),

  post('v2/app/serviceOrder/feedbackInfo', ({ state, user, params }) => {
    const feedback = one(state.feedback, params.number('id'))
    const isAnswerer = mayAnswer(state, currentPerson(state, user), feedback)
    if (feedback.userId !== user.id && !isAnswerer) throw new Refusal('您没有查看该反馈的权限')
    const pictures = (ids: number[] = []) => fileUrls(state, ids).map(url => ({ url }))
    return {
      ...summary(state, feedback),
      status: feedback.reply ? 1 : 0,
      type_name: feedback.type,
      content: feedback.content,
      content_file: pictures(feedback.fileIds),
      feedback_content: feedback.reply?.content ?? '',
      feedback_content_file: pictures(feedback.reply?.fileIds),
      is_manager: isAnswerer ? 1 : 0,
    }
  }),

  post('v2/app/serviceOrder/upFeedback', ({ state, person, params }) => {
    const feedback = one(state.feedback, params.number('id'))
    if (!mayAnswer(state, person, feedback)) throw new Refusal('您没有回复该反馈的权限')
    if (feedback.reply) throw new Refusal('该反馈已回复')
    const content = params.text('content', '')
    if (!content) throw new Refusal('请输入回复内容')
    feedback.reply = { content, fileIds: attachedFiles(state, params) }
  }),
]

const rows = (state: State, params: Params, isShown: (feedback: Feedback) => boolean) =>
  paged(state.feedback.filter(isShown).reverse().map(feedback => summary(state, feedback)), params)

const summary = (state: State, { id, userId, reply, sentAt }: Feedback) => ({
  id,
  username: one(state.users, userId).name,
  status_name: reply ? '已回复' : '待回复',
  time: sentAt.slice(0, 16),
})
