import { paged, post, type Feature } from '../../feature'
import type { Params } from '../../params'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { attachedFiles, fileUrls } from '../account/files'
import { companyOf, isAdministrator, type Person } from '../account/people'

declare module '../../state' {
  interface State { feedback: Feedback[] }
}

interface Message {
  content: string
  fileIds: number[]
}

/** What a user tells about the app, and what an administrator of the company answered. */
interface Feedback extends Message {
  id: number
  userId: number
  /** The company in which the user works at the time; 0 for none. */
  companyId: number
  type: string
  /** The payment that didn't arrive; 0 when it is about something else. */
  expenseId: number
  sentAt: string
  reply?: Message
}

export const feedback: Feature = {
  tables: ['feedback'],

  seed(state, { contractor, worker }) {
    for (const [index, [type, content, answer]] of [...told.entries()].reverse()) {
      state.add(state.feedback, {
        userId: worker.id,
        companyId: contractor.id,
        type,
        content,
        fileIds: [],
        expenseId: 0,
        sentAt: state.now().subtract(index * 4 + 1, 'day').hour(9 + index % 10).format(TIME),
        ...(answer && { reply: { content: answer, fileIds: [] } }),
      })
    }
  },

  operations: [
    post('v2/app/serviceOrder/storeFeedback', ({ state, user, current: person, params }) => {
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

    post('v2/app/serviceOrder/feedbackInfo', ({ state, user, current, params }) => {
      const feedback = one(state.feedback, params.number('id'))
      const isAnswerer = mayAnswer(state, current, feedback)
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
  ],
}

const mayAnswer = (state: State, person: Person | undefined, feedback: Feedback) =>
  person !== undefined && isAdministrator(person) && companyOf(state, person).id === feedback.companyId

const rows = (state: State, params: Params, isShown: (feedback: Feedback) => boolean) =>
  paged(state.feedback.filter(isShown).reverse().map(feedback => summary(state, feedback)), params)

const summary = (state: State, { id, userId, reply, sentAt }: Feedback) => ({
  id,
  username: one(state.users, userId).name,
  status_name: reply ? '已回复' : '待回复',
  time: sentAt.slice(0, 16),
})

/** Newest first; the third part is the answer. */
const told: [type: string, content: string, answer?: string][] = [
  ['功能问题', '雨天拍的签到照片总是上传到一半就停住。'],
  ['未收到款', '上个月垫付的手套钱还没有到账。'],
  ['新功能建议', '希望能看到明天的天气，好安排浇筑。'],
  ['平台规则', '夜班跨过零点，工时算在哪一天？', '算在签到的那一天。'],
  ['功能问题', '工资条里的加班时长和考勤表对不上。', '已核对并更正，请重新查看。'],
  ['新功能建议', '日志能不能用语音输入？', '已经可以：点输入框旁的话筒。'],
  ['其他', '食堂的饭卡在哪里充值？', '请到项目部一楼办公室办理。'],
  ['功能问题', '换手机以后收不到审批提醒。', '请在系统设置中允许通知。'],
  ['新功能建议', '请假时希望能直接看到剩余的调休。'],
  ['平台规则', '补卡每个月可以申请几次？', '每月三次。'],
  ['功能问题', '扫班长的签到码提示定位失败。', '请到室外空旷处再试。'],
  ['其他', '安全帽的下颏带坏了，找谁领新的？', '找本班组的安全员。'],
  ['未收到款', '高温补贴少发了两天。', '已随本月工资补发。'],
  ['新功能建议', '字太小，希望可以放大。'],
  ['功能问题', '项目地址显示的是旧门牌号。', '已更新。'],
  ['平台规则', '出差一天怎么记考勤？', '签到时在工作内容里写明出差。'],
  ['功能问题', '合同预览有一页是空白。', '已重新上传。'],
  ['其他', '宿舍3#楼的热水几点供应？', '每天17:00至22:00。'],
  ['新功能建议', '希望能给工友代领材料。'],
  ['功能问题', '重设密码时一直提示验证码错误。', '验证码十分钟内有效，请重新获取。'],
]
