/*
 * Lets members write notices that appear once all their approvers have agreed, and records who has
 * read them. A notice is a request whose facts hold its text, audience and readings; requestsOf
 * supplies the asking and storing, and `decide` the approval. Whether somebody sees a notice
 * depends on its status and on isMeantFor, and isUnread builds on both. Readings are kept in the
 * notice itself: opening it adds one, and the reader list and the unread count are derived from
 * them.
 */
import { get, paged, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { fileUrls, keepSample } from '../account/files'
import { companyOf, nameOf, personsOf, roles, seatsOf, type Person } from '../account/people'
import { trailOf } from '../approvalFlow/decisions'
import { chosenSteps } from '../approvalFlow/flowForms'
import { decideStep, isUntouched, requestsOf, rowOf, Status, statusOf, stepInTurn, type Request } from '../approvalFlow/requests'
import { sendMessage } from './messages'

/** What somebody wants others to know. It is published once its approvers have agreed. */
interface Notice {
  title: string
  /** HTML. */
  content: string
  audience: Audience
  fileIds: number[]
  /**
   * Filled when a published notice is opened. The person stands for their identity: see readingOf.
   */
  readings: { personId: number; at: string }[]
}

/** Everybody in the company, whoever belongs to one of these departments, or these people. */
interface Audience {
  /**
   * 0 is everybody, 1 goes by departmentIds and 2 by personIds. readAudience leaves the list that
   * the type doesn't use empty, which isMeantFor relies on, as it checks both.
   */
  type: 0 | 1 | 2
  departmentIds: number[]
  personIds: number[]
}
const everybody: Audience = { type: 0, departmentIds: [], personIds: [] }

export const notice = requestsOf<Notice>({
  name: '公告',
  count: 'notice_count',
  messages: { forApprover: 0, forApplicant: 1 },
  steps: (call, applicant) => chosenSteps(call, applicant, 6),
  read: call => ({
    title: call.params.text('title'),
    content: call.params.text('content'),
    audience: readAudience(call),
    fileIds: call.params.numbers('xfileids', []).map(id => one(call.state.files, id).id),
    readings: [],
  }),
  // the_date is the day of the last step's decision, or the day of asking while that step is
  // undecided.
  show: ({ id, facts, askedAt, steps, applicantId }, state) => ({
    id,
    notice_id: id,
    title: facts.title,
    content: facts.content,
    created_at: askedAt,
    the_date: (steps.at(-1)?.decision?.at ?? askedAt).slice(0, 10),
    name: nameOf(state, applicantId),
    typename: roles[one(state.persons, applicantId).role],
  }),
})

export const notices: Feature = {
  seed(state, { administrator, managerInOffice, foremanOnSite, managerOnSite, steelCrew, workerOnSite }) {
    const photo = keepSample(state, 'adverts/safety-month.jpg').id
    // Leaving isAgreed out is a third case besides true and false: the step gets no decision and
    // the notice stays pending. With 20 hours and false, it was asked for 22 hours ago and refused
    // 20 hours ago.
    const write = (hours: number, { id: applicantId }: Person, approverId: number, facts: Partial<Notice>, isAgreed?: boolean) => {
      const decision = { isAgreed: Boolean(isAgreed), reason: isAgreed ? '' : '请写明集合地点', at: state.ago(hours, 'hour') }
      notice.keep(state, {
        applicantId,
        flowId: state.processes.find(({ type }) => type === 6)!.published[0]!.id,
        askedAt: state.ago(hours + 2, 'hour'),
        steps: [{ name: '直属领导', approverId, copyIds: [], ...(isAgreed !== undefined && { decision }) }],
      }, { title: '', content: '', audience: everybody, fileIds: [], readings: [], ...facts })
    }
    // Spread into a new object, so that `everybody` itself, which other notices use, stays
    // unchanged.
    const steelWorkers: Audience = { ...everybody, type: 1, departmentIds: [steelCrew.id] }
    write(26, managerInOffice, administrator.personId!, {
      title: '安全生产月：隐患整改率须达100%',
      content: '<p>各项目部请于本周五前完成自查，<b>临边防护、配电箱、塔吊</b>三项逐一拍照留存。</p>',
      fileIds: [photo],
    }, true)
    write(5, managerInOffice, administrator.personId!, {
      title: '3#、5#楼夜间浇筑安排',
      content: '<p>今晚20:00起浇筑，请木工班、钢筋班各留两人值守。</p>',
    }, true)
    write(20, foremanOnSite, managerOnSite.id, {
      title: '钢筋班周六班前会', content: '<p>周六早上开班前会。</p>', audience: steelWorkers,
    }, false)
    write(1, foremanOnSite, managerOnSite.id, {
      title: '三层梁板钢筋绑扎要点', content: '<p>先绑主梁，后绑次梁；<b>保护层垫块</b>每米一个。</p>', audience: steelWorkers,
    })
    write(2, workerOnSite, managerOnSite.id, {
      title: '工具借用登记', content: '<p>切断机、弯曲机借用后请当天归还，并在工棚登记。</p>',
    })
  },

  operations: [
    get('v5/notice/list', ({ state, person, params }) => {
      const search = params.text('search', '')
      // Writers find their own notices in any state, others only published ones meant for them.
      // Tags are stripped before the search, so a word is found even if part of it is bold, and
      // the names of tags aren't matched.
      const rows = notice.all(state)
        .filter(request => request.applicantId === person.id || isPublishedFor(state, person, request))
        .filter(({ facts }) => `${facts.title}${facts.content.replace(/<[^>]+>/g, '')}`.includes(search))
      // is_read is 1 for whatever isn't unread, which includes the caller's own notices and those
      // not published.
      return paged(rows.map(request => ({ ...rowOf(state, request), is_read: isUnread(state, person, request) ? 0 : 1 })), params)
    }),

    get('v5/notice/one', call => {
      const { state, person, params } = call
      const request = one(notice.all(state), params.number('id'))
      const isWriter = request.applicantId === person.id
      // Asks whether it was published, not whether it still is: withdrawing leaves the steps
      // alone, so readers who are told of it can still open the notice.
      if (!isWriter && !(isMeantFor(state, person, request) && wasPublished(request))) throw new Refusal('您无权查看该公告')
      // Though a get, this writes. isUnread keeps it to one reading for each identity and leaves
      // out the writer and notices that aren't published at the moment.
      if (isUnread(state, person, request)) request.facts.readings.push({ personId: person.id, at: state.now().format(TIME) })
      const { audience: { type, departmentIds, personIds } } = request.facts
      return {
        ...detailOf(call, request),
        ...(isWriter && {
          type,
          deptGroups: groupsOf(state, state.nodes.filter(({ id }) => departmentIds.includes(id)), 'depts'),
          selectUsers: groupsOf(state, state.persons.filter(({ id }) => personIds.includes(id))
            .map(({ id, projectId }) => ({ id, projectId, name: nameOf(state, id) })), 'users'),
        }),
      }
    }),
    get('v5/notice/examineOne', call => {
      const request = notice.seen(call, call.params.number('id'))
      // The page offers the decision only to the approver whose step is in turn; `decide` checks
      // this again.
      return { ...detailOf(call, request), can_operate: stepInTurn(request)?.approverId === call.person.id ? 1 : 0 }
    }),
    get('v5/notice/examineList', call => paged(notice.tabToDecide(call, call.params.number('status')), call.params)),

    post('v5/notice/addPost', notice.ask),
    post('v5/notice/check', decide),
    post('v5/notice/revoke', ({ state, person, params }) => {
      const request = one(notice.all(state), params.number('id'))
      if (request.applicantId !== person.id || !mayWithdraw(request)) throw new Refusal('该公告不能撤销')
      // Only marked: the steps, the text and the readings stay.
      request.isWithdrawn = true
      const about = { type: 54, title: '公告已撤销', content: request.facts.title, sendId: request.id }
      // Only those who have opened the notice hear of its withdrawal. A pending one has no
      // readings, so nobody is told.
      for (const { personId } of request.facts.readings) sendMessage(state, personId, about)
    }),

    get('v5/notice/readerList', ({ state, person, params }) => {
      const request = one(notice.all(state), params.number('notice_id'))
      if (request.applicantId !== person.id) throw new Refusal('只有发布人可以查看')
      // One row for each identity still in the company, except the caller's. The first person
      // stands for all their places, which is enough because isMeantFor and readingOf look at the
      // identity.
      const readers = state.identities
        .filter(identity => identity.companyId === companyOf(state, person).id && !identity.leftAt && identity.id !== person.identityId)
        .flatMap(identity => personsOf(state, identity).slice(0, 1))
        .filter(reader => isMeantFor(state, reader, request))
        .map(reader => ({ name: nameOf(state, reader.id), time: readingOf(state, reader, request)?.at.slice(0, 16) }))
      // Those who have read it come first; within both halves the order stays.
      const rows = [...readers.filter(({ time }) => time), ...readers.filter(({ time }) => !time)]
      return paged(rows.map(row => ({ ...row, status_name: row.time ? '已读' : '未读' })), params)
    }),
  ],
}

function readAudience({ state, person, params }: MemberCall): Audience {
  const type = params.number('type')
  const company = companyOf(state, person)
  // Only the list that fits the type is read, so one left over in the form from an earlier choice
  // is ignored.
  const departmentIds = type === 1 ? params.list<{ dept_id: number }>('dept_list').map(({ dept_id }) => one(state.nodes, dept_id).id) : []
  const personIds = type === 2 ? params.numbers('person_ids') : []
  if (departmentIds.some(id => one(state.nodes, id).companyId !== company.id)
    || personIds.some(id => companyOf(state, one(state.persons, id)) !== company)) throw new Refusal('只能选择本企业的部门和成员')
  // Types 1 and 2 need at least one entry, or the notice would reach nobody.
  if (type && !departmentIds.length && !personIds.length) throw new Refusal('请选择可见范围')
  return { type: type as Audience['type'], departmentIds, personIds }
}

/** By the tree in which they stand, as the form keeps them. */
function groupsOf(state: State, chosen: { id: number; name: string; projectId: number }[], list: 'depts' | 'users') {
  // One group for each tree, in the order in which they first occur: entries with projects 0, 3
  // and 3 give the company's tree with one entry and project 3 with two. Inside the filter, `one`
  // is the entry and not the imported lookup.
  return [...new Set(chosen.map(({ projectId }) => projectId))].map(projectId => ({
    ...(projectId
      ? { type: 'project', project_id: projectId, name: one(state.projects, projectId).name }
      : { type: 'company', name: '公司组织架构' }),
    [list]: chosen.filter(one => one.projectId === projectId).map(({ id, name }) => ({ id, name })),
  }))
}

/** In any of their places in the company. */
function isMeantFor(state: State, reader: Person, { applicantId, facts: { audience } }: Request<Notice>) {
  // The company is compared first, so that even a notice for everybody stays within the company of
  // its writer.
  if (companyOf(state, reader) !== companyOf(state, one(state.persons, applicantId))) return false
  // All places of the identity are tried. Somebody who reads from the office is reached if their
  // place on a site has a seat in a chosen department.
  return audience.type === 0 || personsOf(state, one(state.identities, reader.identityId)).some(person =>
    audience.personIds.includes(person.id) || seatsOf(state, person).some(({ nodeId }) => audience.departmentIds.includes(nodeId)))
}

/**
 * Looks at the decisions alone and ignores a withdrawal, unlike isPublishedFor. A step without a
 * decision counts as not agreed.
 */
const wasPublished = ({ steps }: Request) => steps.every(({ decision }) => decision?.isAgreed)
const isPublishedFor = (state: State, reader: Person, request: Request<Notice>) =>
  statusOf(request) === Status.agreed && isMeantFor(state, reader, request)

/**
 * Matched by identity and not by person, so a notice read in one place is read in the others too.
 */
const readingOf = (state: State, { identityId }: Person, { facts }: Request<Notice>) =>
  facts.readings.find(({ personId }) => one(state.persons, personId).identityId === identityId)

/**
 * Writers never have their own notice as unread, so opening it leaves no reading.
 */
const isUnread = (state: State, reader: Person, request: Request<Notice>) =>
  isPublishedFor(state, reader, request) && request.applicantId !== reader.id && !readingOf(state, reader, request)

/**
 * The message centre adds the number of these to its badge.
 */
export const unreadNotices = (state: State, reader: Person) =>
  notice.all(state).filter(request => isUnread(state, reader, request)).map(({ id, facts: { title } }) => ({ id, title }))

/**
 * A refused notice, or one already withdrawn, can't be withdrawn.
 */
const mayWithdraw = (request: Request<Notice>) => [Status.pending, Status.agreed].some(status => status === statusOf(request))

/**
 * The flags for editing and withdrawing are sent to the writer only. The remark is the reason of
 * the first refusal, empty if there is none. File ids are matched to their URLs by position.
 */
const detailOf = ({ state, person, origin }: MemberCall, request: Request<Notice>) => ({
  ...rowOf(state, request),
  ...(request.applicantId === person.id && {
    is_manager: 1,
    is_can_edit: isUntouched(request) && !request.isWithdrawn ? 1 : 0,
    is_can_revoke: mayWithdraw(request) ? 1 : 0,
  }),
  remark: request.steps.find(({ decision }) => decision?.isAgreed === false)?.decision?.reason ?? '',
  file: fileUrls(state, request.facts.fileIds).map((url, index) => ({ url: origin + url, xfileid: request.facts.fileIds[index] })),
  approval_flow: { list: trailOf(state, request) },
})

/** Decides about one or several notices; about none, when one of them isn't the caller's to decide. */
function decide({ state, person, params }: MemberCall) {
  // Any status other than 1 is a refusal, and that needs a reason.
  const isAgreed = params.number('status') === 1
  const reason = params.text('remark', '')
  if (!isAgreed && !reason) throw new Refusal('请输入拒绝原因')
  // All notices are checked before the first is decided, because a Refusal halfway would leave
  // some decided. If the caller asks for 4 and 5 but 5 is another approver's, 4 stays undecided
  // too.
  const turns = params.numbers('id').map(id => {
    const request = one(notice.all(state), id)
    const step = stepInTurn(request)
    if (!step) throw new Refusal('该公告已审批完毕')
    if (step.approverId !== person.id) throw new Refusal('该公告不由您审批')
    return { request, step }
  })
  for (const { request, step } of turns) decideStep(state, request, step, { isAgreed, reason })
  // Worked out after the decisions. is_finish is 1 only for a notice that is now published; one
  // refused or waiting for a further approver gives 0 and isn't in finish_count.
  const results = turns.map(({ request }) => ({ id: request.id, is_finish: statusOf(request) === Status.agreed ? 1 : 0 }))
  return { results, finish_count: results.filter(({ is_finish }) => is_finish).length }
}
