import dayjs from 'dayjs'
import { post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, isEmployed, mainSeat, nameOf, seatsOf, type Person } from '../account/people'
import { decideStep, rowOf, Status, statusOf, stepInTurn, type Request, type Step } from '../approvalFlow/requests'
import { cancellation, leave } from '../leave/leaves'
import { overtime } from '../leave/overtimes'
import { inOrder } from '../organisation/organisation'
import { correction } from '../signIn/corrections'

interface Picks {
  approval_user?: { id: number }[]
  copy_user?: { id: number }[]
}

interface Kind {
  seen(call: MemberCall, id: number): Request
}

/** Requests from before the company set up its flows: each approver names the next one, or ends the way. */
export const olderRequests: Feature = {
  seed(state, { workerOnSite, managerOnSite }) {
    const day = (ago: number) => state.now().subtract(ago, 'day').format('YYYY-MM-DD')
    const ask = { applicantId: workerOnSite.id, approverId: managerOnSite.id, askedAt: `${day(40)} 08:00:00` }
    leave.keepOlder(state, ask, {
      typeId: 81, from: `${day(39)} 07:00`, to: `${day(39)} 17:30`, days: 1, hours: 9, shown: { day: 1, hour: 0 }, reason: '家中有事',
    })
    overtime.keepOlder(state, ask, { from: `${day(41)} 18:00`, to: `${day(41)} 21:00`, hours: 3, reason: '抢工期' })
    correction.keepOlder(state, ask, {
      workerId: workerOnSite.id, type: 0, from: `${day(42)} 07:00:00`, to: `${day(42)} 17:30:00`, reason: '忘记打卡', contentIds: [42],
    })
  },

  operations: [
    post('v2/app/dayoff/batchApprovalUser', call => groupsOf(call, leave)),
    post('v2/app/workOverTime/batchApprovalUser', call => groupsOf(call, overtime)),
    post('v2/app/dayoff/batch', call => decideBatch(call, leave, call.params.number('type') === 1, call.params.text('reason', ''))),
    post('v2/app/workOverTime/batch', call =>
      decideBatch(call, overtime, call.params.number('status') === 1, call.params.text('remark', ''))),
    post('signedmend/check', call => decideAll(call, correction, [call.params.number('id')], call.params.text('response', ''))),
    post('batch/signedMend', call => decideAll(call, correction, call.params.numbers('id'), call.params.text('remark', ''))),
    post('v2/app/dayoff/batchLeaveRecordSave', call =>
      decideAll(call, cancellation, call.params.numbers('id'), call.params.text('reason', ''))),

    post('v2/app/dayoff/one', call => {
      const request = leave.seen(call, call.params.number('id'))
      return { ...detailOf(call, request), exid: request.id, Answer: isInTurn(call, request) ? null : 1 }
    }),
    post('v2/app/workOverTime/one', call => {
      const request = overtime.seen(call, call.params.number('id'))
      return { ...detailOf(call, request), is_show_submit: isInTurn(call, request) ? 1 : 0 }
    }),
    post('v2/app/dayoff/modifyExamine', call =>
      decideOne(call, leave, call.params.number('answer') === 1, call.params.text('response', ''))),
    post('v2/app/workOverTime/modifyExamine', call =>
      decideOne(call, overtime, call.params.number('status') === 1, call.params.text('remark', ''))),

    ...['v2/app/dayoff/show/:id', 'v2/dayoff/show/:id'].map(path => post(path, call => {
      const request = leave.seen(call, call.params.number('id'))
      const { approverId } = request.steps[0]!
      const managername = nameOf(call.state, approverId)
      return { ...detailOf(call, request), managername, is_show_leave: statusOf(request) === Status.agreed ? 1 : 0 }
    })),
    post('v2/app/dayoff/absenceInfo', call => {
      const { id, steps, facts } = leave.seen(call, call.params.number('dayoff_id'))
      const dates = cancelledDates(call.state, id)
      const examine = steps.map(({ approverId }) => ({ id: approverId, name: nameOf(call.state, approverId) }))
      const notes = dates.length ? Object.fromEntries(dates.map(date => [date, '已销假'])) : []
      return { cancel_leave_date: dates, cancel_leave_date_tag: notes, examine, dayoff_type_id: facts.typeId }
    }),
    post('v2/app/dayoff/absenceStore', call => {
      const { state, person, params } = call
      const request = leave.seen(call, params.number('dayoff_id'))
      const { id: leaveId, facts, applicantId } = request
      const [from, to] = [params.text('leave_start_time').slice(0, 16), params.text('leave_end_time').slice(0, 16)]
      if (applicantId !== person.id || statusOf(request) !== Status.agreed) throw new Refusal('只能销已同意的假')
      if (from < facts.from || to > facts.to || from >= to) throw new Refusal('销假时间不正确')
      const cancelled = cancelledDates(state, leaveId)
      if (datesIn({ from, to }).some(date => cancelled.includes(date))) throw new Refusal('所选日期已销假')
      const [first, ...others] = params.numbers('approve_user_id').map(id => one(state.persons, id).id)
      if (!first) throw new Refusal('请选择审批人')
      const share = dayjs(to).diff(from) / dayjs(facts.to).diff(facts.from)
      const { steps } = cancellation.keepOlder(
        state,
        { applicantId, approverId: first, askedAt: state.now().format(TIME) },
        { leaveId, from, to, minutes: Math.round(facts.hours * 60 * share) },
      )
      steps.push(...others.map(approverId => ({ name: '', approverId, copyIds: [] })))
    }),
    post('v2/app/dayoff/leaveRecord', call => {
      const { id } = leave.seen(call, call.params.number('dayoff_id'))
      return cancellation.all(call.state).filter(({ facts }) => facts.leaveId === id).reverse().map(request => ({
        cancel_range_time: `${request.facts.from} 至 ${request.facts.to}`,
        approve_leader: request.steps.map(step => ({
          approve_user_position: mainSeat(call.state, one(call.state.persons, step.approverId)).position,
          approve_user_name: nameOf(call.state, step.approverId),
          status: step.decision ? (step.decision.isAgreed ? 1 : 2) : 0,
          cur_step: step === stepInTurn(request) ? 1 : 0,
          reason: step.decision?.reason ?? '',
          time: step.decision?.at ?? '',
          signature_thumb_url: step.decision?.signature ?? '',
        })),
      }))
    }),
  ],
}

function datesIn({ from, to }: { from: string; to: string }) {
  const days = dayjs(to.slice(0, 10)).diff(from.slice(0, 10), 'day') + 1
  return Array.from({ length: days }, (_, day) => dayjs(from).add(day, 'day').format('YYYY-MM-DD'))
}

/** The days of a leave that somebody has handed back, or wants to. */
const cancelledDates = (state: State, leaveId: number) => cancellation.all(state)
  .filter(request => request.facts.leaveId === leaveId && [Status.pending, Status.agreed].includes(statusOf(request) as 0))
  .flatMap(({ facts }) => datesIn(facts))

export const isInTurn = ({ person }: MemberCall, request: Request) => stepInTurn(request)?.approverId === person.id

export function detailOf(call: MemberCall, request: Request) {
  const { state } = call
  const row = (personId: number) =>
    ({ name: nameOf(state, personId), user_job_name: mainSeat(state, one(state.persons, personId)).position })
  const isOpen = statusOf(request) === Status.pending
  const stepRow = ({ approverId, decision }: Step) => ({
    title: '审批人',
    ...row(approverId),
    status: decision ? (decision.isAgreed ? 1 : 2) : 0,
    status_name: decision ? (decision.isAgreed ? '已同意' : '已拒绝') : isOpen ? '审批中' : '',
    approval_time: decision?.at ?? '',
    signature_img: decision?.signature ?? '',
    opinion: decision?.reason ?? '',
  })
  return {
    ...rowOf(state, request),
    applicant_name: nameOf(state, request.applicantId),
    approval_record: [
      { title: '申请人', ...row(request.applicantId), approval_time: request.askedAt },
      ...request.steps.map(stepRow),
      ...isInTurn(call, request) ? pickersOf(state, request) : [],
    ],
  }
}

/** Whether nobody may follow the approver who is in turn. */
const isLast = ({ kind, steps }: Request) => Boolean(kind.olderEnd) && steps.length > 1

function pickersOf(state: State, request: Request) {
  const approval = candidatesFor(state, one(state.persons, request.applicantId))
  const next = { title: `${request.kind.olderEnd ?? '下一'}审批人`, type: 2, input_name: 'approval_user', users: [], approval }
  return [...isLast(request) ? [] : [next], { title: '抄送人', type: 3, input_name: 'copy_user', users: [], approval }]
}

/** The people of the applicant's place, as they stand in its tree. */
export function candidatesFor(state: State, applicant: Person) {
  const company = companyOf(state, applicant)
  const people = state.persons.filter(person => person.id !== applicant.id && person.projectId === applicant.projectId
    && isEmployed(state, person) && companyOf(state, person) === company)
  const below = (parentId: number): object[] => inOrder(state.nodes)
    .filter(node => node.companyId === company.id && node.projectId === applicant.projectId && node.parentId === parentId)
    .map(({ id, name, nodeType }) => ({
      uid: `node${id}`,
      name,
      type: nodeType,
      children: [
        ...people.flatMap(person => seatsOf(state, person).filter(({ nodeId }) => nodeId === id).map(seat => ({
          uid: `seat${seat.id}`,
          id: person.id,
          name: nameOf(state, person.id),
          position: seat.position,
          department_id: id,
          is_department_leader: seat.isLeader ? 1 : 0,
        }))),
        ...below(id),
      ],
    }))
  return below(0)
}

export const groupsOf = (call: MemberCall, kind: Kind) => call.params.numbers('id').map(id => {
  const request = kind.seen(call, Number(id))
  return { dayoff_id: request.id, department_name: nameOf(call.state, request.applicantId), approval_user: pickersOf(call.state, request) }
})

/** All of them, or none when one isn't the caller's to decide. */
export function decideRequests(call: MemberCall, requests: Request[], isAgreed: boolean, reason: string, picks: Picks[] = []) {
  const { state, params } = call
  if (requests.some(request => !isInTurn(call, request))) throw new Refusal('该申请不由您审批或已审批完毕')
  if (isAgreed && requests.some((request, index) => request.kind.olderEnd && !isLast(request) && !picks[index]?.approval_user?.length)) {
    throw new Refusal('请选择审批人')
  }
  const signature = params.has('xfileid') ? one(state.files, params.number('xfileid')).url : undefined
  for (const [index, request] of requests.entries()) {
    const step = stepInTurn(request)!
    const { approval_user: [next] = [], copy_user = [] } = picks[index] ?? {}
    step.copyIds = copy_user.map(({ id }) => one(state.persons, Number(id)).id)
    if (isAgreed && next) {
      request.steps.push({ name: request.kind.olderEnd ?? '', approverId: one(state.persons, Number(next.id)).id, copyIds: [] })
    }
    decideStep(state, request, step, { isAgreed, reason, signature })
  }
}

export function decideBatch(call: MemberCall, kind: Kind, isAgreed: boolean, reason: string) {
  const picks = call.params.list<Picks & { dayoff_id: number }>('approval_data')
  decideRequests(call, picks.map(({ dayoff_id }) => kind.seen(call, Number(dayoff_id))), isAgreed, reason, picks)
}

const decideAll = (call: MemberCall, kind: Kind, ids: number[], reason: string) =>
  decideRequests(call, ids.map(id => kind.seen(call, Number(id))), call.params.number('status') === 1, reason, [])

export function decideOne(call: MemberCall, kind: Kind, isAgreed: boolean, reason: string) {
  const chosen = (name: string) => call.params.list<{ id: number }>(name, [])
  const picks = { approval_user: chosen('approval_user'), copy_user: chosen('copy_user') }
  decideRequests(call, [kind.seen(call, call.params.number('id'))], isAgreed, reason, [picks])
}
