import type { MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { companyOf, isEmployed, mainSeat, nameOf, seatsOf, type Person } from '../account/people'
import { inOrder } from '../organisation/organisation'
import { decideStep, rowOf, Status, statusOf, stepInTurn, type Request, type Step } from './requests'

interface Picks {
  approval_user?: { id: number }[]
  copy_user?: { id: number }[]
}

interface Kind {
  seen(call: MemberCall, id: number): Request
}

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

export const decideAll = (call: MemberCall, kind: Kind, ids: number[], reason: string) =>
  decideRequests(call, ids.map(id => kind.seen(call, Number(id))), call.params.number('status') === 1, reason, [])

export function decideOne(call: MemberCall, kind: Kind, isAgreed: boolean, reason: string) {
  const chosen = (name: string) => call.params.list<{ id: number }>(name, [])
  const picks = { approval_user: chosen('approval_user'), copy_user: chosen('copy_user') }
  decideRequests(call, [kind.seen(call, call.params.number('id'))], isAgreed, reason, [picks])
}
