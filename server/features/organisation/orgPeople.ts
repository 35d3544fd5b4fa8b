import { post, Reply, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { endSessions } from '../account/login'
import {
  hasLeft, isAdministrator, isEmployed, leavePlace, mainSeat, ownPersons, seatsOf, userOf, type Person, type Seat,
} from '../account/people'
import { handOver, stepInTurn } from '../approvalFlow/requests'
import { handOverContracts } from '../contracts/labourContracts'
import { isAtWork } from '../signIn/shifts'
import { isUndecided } from '../siteEntry/siteEntry'
import { upwards } from './organisation'
import { nodeToChange, personToChange } from './rights'

/** How people move through an organisation and leave it. */
export const orgPeople: Feature = {
  operations: [
    post('v5/org-self-person/dismiss', call => {
      const person = personToLetGo(call, call.params.number('id'))
      return secondQuestion(call, [person]) ?? dismiss(call.state, person)
    }),

    post('v5/org-self-person/batch-dismiss', call => {
      const people = call.params.numbers('id').map(id => personToLetGo(call, id))
      const question = secondQuestion(call, people)
      if (question) return question
      for (const person of people) dismiss(call.state, person)
    }),

    post('v5/org-self-person/destroy', call => {
      const { state, params } = call
      const person = personToLetGo(call, params.number('id'))
      if (!seatsOf(state, person).some(({ nodeId }) => nodeId === params.number('node_id'))) throw new Refusal('该成员不在此部门')
      const question = secondQuestion(call, [person])
      if (question) return question
      state.grants = state.grants.filter(({ personId }) => personId !== person.id)
      endPlace(state, person)
    }),

    post('v5/org-self-person/remove-from-node', call => {
      const { state, params } = call
      const person = personToChange(call, params.number('id'))
      const seat = seatsOf(state, person).find(({ isLeader }) => isLeader)
      if (!seat) throw new Refusal('该成员没有任职')
      // Nobody falls out of the company by that: who has no other place becomes a member at the top.
      const isOnlyPlace = ownPersons(state, userOf(state, person)).filter(other => other.identityId === person.identityId).length === 1
      if (isOnlyPlace && seatsOf(state, person).length === 1) hang(state, seat, [...upwards(state, seat.nodeId)].at(-1)!.id)
      else leaveSeat(state, seat)
    }),

    post('v5/org-self-person/move', call => {
      const { state, params } = call
      const person = personToChange(call, params.number('id'))
      const node = nodeToChange(call, params.number(person.projectId ? 'org_project_node_id' : 'node_id'))
      if (node.projectId !== person.projectId) throw new Refusal('不能移动到其他组织架构')
      hang(state, namedSeat(call, person), node.id)
    }),
  ],
}

/** Somebody can stand in several departments: the request says in which one it means them. */
export function namedSeat({ state, params }: MemberCall, person: Person) {
  if (!params.has('pid')) return mainSeat(state, person)
  const seat = seatsOf(state, person).find(({ nodeId }) => nodeId === params.number('pid'))
  if (!seat) throw new Refusal('该成员不在此部门')
  return seat
}

export function personToLetGo(call: MemberCall, id: number) {
  const person = personToChange(call, id)
  if (userOf(call.state, person) === call.user) throw new Refusal('不能解雇自己')
  if (isAdministrator(person)) throw new Refusal('不能解雇超级管理员')
  return person
}

/** Whether somebody still waits for a decision, of whatever kind. */
const awaitsDecision = (state: State, { id }: Person) =>
  state.siteEntries.some(entry => entry.personId === id && isUndecided(entry))
  || state.requests.some(request => request.applicantId === id && stepInTurn(request) && !request.kind.outlivesLeaving)

/** Nobody whose requests are undecided goes before the caller has confirmed that. */
export function secondQuestion({ state, params }: MemberCall, people: Person[]) {
  const waiting = people.filter(person => awaitsDecision(state, person))
  if (params.number('is_confirm') || !waiting.length) return
  const names = waiting.map(person => userOf(state, person).name).join('、')
  return new Reply({ is_confirm: 1 }, { message: `${names}还有待审批的申请，离开后申请将作废，是否继续？` })
}

/** Whoever is dismissed leaves the company with all its projects. */
export function dismiss(state: State, person: Person) {
  one(state.identities, person.identityId).leftAt = state.now().format(TIME)
  lockOut(state, person)
}

function endPlace(state: State, person: Person) {
  leavePlace(state, person)
  lockOut(state, person)
}

/** Whoever leaves at work can't sign out any more, and is paid for that day. */
function endDay(state: State, { identityId }: Person) {
  for (const signIn of state.signIns.filter(signIn => isAtWork(state, signIn))) {
    const worker = one(state.persons, signIn.personId)
    if (worker.identityId !== identityId || isEmployed(state, worker)) continue
    signIn.end = { at: state.now().format(TIME), from: signIn.startedFrom, isTransfer: false, isOutOfRange: false }
  }
}

function lockOut(state: State, person: Person) {
  handOver(state, person)
  handOverContracts(state, person)
  endDay(state, person)
  const user = userOf(state, person)
  if (hasLeft(state, user)) endSessions(state, user)
}

/** Somebody leaves a department, and their place when they stood in no other. */
export function leaveSeat(state: State, { id, personId }: Seat) {
  const person = one(state.persons, personId)
  if (seatsOf(state, person).length === 1) endPlace(state, person)
  else state.seats = state.seats.filter(seat => seat.id !== id)
}

/** Hangs somebody into another department as a member. */
export function hang(state: State, seat: Seat, nodeId: number) {
  const standsThere = state.seats.some(other => other !== seat && other.personId === seat.personId && other.nodeId === nodeId)
  if (standsThere) state.seats = state.seats.filter(other => other !== seat)
  else Object.assign(seat, { nodeId, isLeader: false, sort: state.newId() })
}
