import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { isEmployed, mainSeat, userOf, type Person } from '../account/people'
import { lastDecision, rowOf, statusOf, stepInTurn, type Request } from '../approvalFlow/requests'
import { keepGateContract } from '../contracts/labourContracts'
import { decideEntry, isTakenOn, isUndecided, mayDecide, type SiteEntry } from '../siteEntry/siteEntry'
import { departmentOf } from '../staff/staff'

declare module '../siteEntry/siteEntry' {
  interface SiteEntry {
    decision?: { personId: number; name: string; at: string; reason: string; signature: string; deciderIds: number[] }
  }
}

const GATE = '入场审批'

/** Whoever comes and goes waits in one list. */
export const peopleOrders: Feature = {
  operations: [
    get('v5/service-order/userList', ({ state, person }) => ({
      serviceorders: [
        ...newcomersFor(state, person).map(entry => entryOrder(state, entry)),
        ...resignationsIn(state).filter(request => stepInTurn(request)?.approverId === person.id).map(request => order(state, request)),
      ],
    })),
    get('v5/service-order/userHistory', ({ state, person }) => ({
      serviceorders: [
        // Here all kinds share one code: 1 is agreed to, 2 rejected.
        ...state.siteEntries.filter(({ decision }) => decision?.personId === person.id)
          .map(entry => ({ ...entryOrder(state, entry), approval_status: approvalStatus(entry) === 3 ? 1 : 2 })),
        ...resignationsIn(state)
          .filter(({ steps }) => steps.some(({ approverId, decision }) => approverId === person.id && decision))
          .map(request => order(state, request)),
      ],
    })),

    get('v5/labor-entry/detail', call => {
      const { state } = call
      const entry = seenEntry(call)
      const { decision } = entry
      const status = approvalStatus(entry)
      return {
        ...entry.facts,
        ...entryOrder(state, entry),
        position: entry.facts.position_name,
        approval_started: entry.pending === 1 ? 0 : 1,
        current_node: isUndecided(entry) ? { can_approve: 1, need_sign: 1, node_name: GATE } : null,
        approval_nodes: [{
          node_name: GATE,
          status: decision ? (status === 3 ? 1 : 2) : 0,
          approver_name: decision?.name,
          approve_reason: decision?.reason,
          approve_time: decision?.at,
        }],
      }
    }),
    post('v5/labor-entry/approve', call => {
      const { state, person, params } = call
      const entry = seenEntry(call)
      if (!isUndecided(entry)) throw new Refusal(['', '该登记不在审批中', '该登记已被拒绝', '该登记已通过'][approvalStatus(entry)]!)
      const isApproved = params.number('action') === 1
      const signature = params.text('signature', '')
      if (isApproved && !signature.startsWith('data:image/')) throw new Refusal('请先签名')
      if (!isApproved && !params.text('reason', '').trim()) throw new Refusal('请填写拒绝原因')
      const reason = params.text('reason', '')
      const newcomer = one(state.persons, entry.personId)
      const deciderIds = state.persons.filter(other => mayDecide(state, other, newcomer)).map(({ id }) => id)
      const { name } = userOf(state, person)
      entry.decision = { personId: person.id, name, at: state.now().format(TIME), reason, signature, deciderIds }
      decideEntry(state, entry, isApproved, reason)
      if (isApproved && entry.contract) keepGateContract(state, newcomer.id, person.id, entry.contract)
    }),
  ],
}

const resignationsIn = (state: State) => state.requests.filter(({ kind }) => kind.name === '离职').reverse()

function order(state: State, request: Request) {
  const person = one(state.persons, request.applicantId)
  const status = statusOf(request)
  return {
    ...rowOf(state, request),
    id: request.id,
    servicenameid: 2,
    dname: departmentOf(state, person),
    tname: mainSeat(state, person).position,
    userphone: userOf(state, person).phone,
    AddTime: request.askedAt,
    approval_status: status,
    status_name: ['审批中', '已通过', '已拒绝', '已撤销'][status],
    approve_reason: lastDecision(request)?.reason ?? '',
  }
}

const approvalStatus = (entry: SiteEntry) => (entry.pending ? 1 : isTakenOn(entry) ? 3 : 2)

function entryOrder(state: State, entry: SiteEntry) {
  const { id, companyId, facts, contract, registeredAt, decision } = entry
  const status = approvalStatus(entry)
  return {
    id,
    is_labor_entry: 1,
    company_id: companyId,
    username: facts.name,
    typename: '入场',
    dname: state.projects.find(project => project.id === facts.project_id)?.name ?? '',
    tname: facts.position_name,
    userphone: facts.mobile,
    AddTime: registeredAt,
    approval_status: status,
    status_name: ['', '审批中', '已拒绝', '已通过'][status],
    approve_reason: decision?.reason ?? '',
    gender: facts.gender,
    id_number: facts.id_number,
    work_type: facts.work_type,
    wage: facts.wage,
    residence: facts.residence,
    superior_name: facts.superior_name,
    superior_mobile: facts.superior_mobile,
    contract_file_url: contract ?? '',
  }
}

/** Whoever could have decided about a newcomer still finds them. */
function seenEntry({ state, person, params }: MemberCall) {
  const entry = one(state.siteEntries, params.number('id'))
  const newcomer = state.persons.find(({ id }) => id === entry.personId)
  if (!entry.decision?.deciderIds.includes(person.id) && !(newcomer && mayDecide(state, person, newcomer))) {
    throw new Refusal('您无权审批该登记')
  }
  return entry
}

/** Newcomers wait for everybody who may decide about them. */
export const newcomersFor = (state: State, approver: Person) => state.siteEntries.filter(entry => {
  const newcomer = state.persons.find(({ id }) => id === entry.personId)
  return newcomer && isUndecided(entry) && isEmployed(state, newcomer) && mayDecide(state, approver, newcomer)
})
