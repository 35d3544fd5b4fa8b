import { get, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { companyOf, isEmployed, personsOf, seatsOf, userOf, type Person } from '../account/people'
import type { Step } from '../approvalFlow/requests'
import { mustUse } from '../organisation/menu'
import { companyNodes } from '../organisation/organisation'

/** Who is paid, and who decides about it. Whoever works in several places of a company has one pay there. */
export const colleagues: Feature = {
  operations: [
    get('expense/getdepartment', ({ state, person }) => companyNodes(state, companyOf(state, person).id)
      .filter(({ nodeType }) => nodeType === 1)
      .map(({ id, name }) => ({ ID: id, Name: name, user_data: peopleIn(state, id).map(one => nameCard(state, one.identityId)) }))),
  ],
}

const peopleIn = (state: State, nodeId: number) => state.persons.filter(person =>
  isEmployed(state, person) && seatsOf(state, person).some(seat => seat.nodeId === nodeId))

/** Members are named by their accounts, and their pay belongs to their identity in the company. */
export function nameCard(state: State, identityId: number) {
  const { id, name } = one(state.users, one(state.identities, identityId).userId)
  return { ID: id, username: name }
}

export const membersOf = ({ state, person }: Pick<MemberCall, 'state' | 'person'>) => state.identities
  .filter(identity => identity.companyId === companyOf(state, person).id && personsOf(state, identity).length && !identity.leftAt)

export function memberWith(call: MemberCall, userId: number) {
  const member = membersOf(call).find(identity => identity.userId === userId)
  if (!member) throw new Refusal('该员工不在您的公司')
  return member
}

/** One's own wages are open to everybody, those of others only to whoever manages them. */
export function memberToSee(call: MemberCall, userId: number) {
  if (userId !== call.user.id) mustUse(call, 'gongziguanli')
  return memberWith(call, userId)
}

/** The one approver whom the form names, out of the management. */
export function approverSteps({ state, person, params }: MemberCall): Step[] {
  const approver = companyNodes(state, companyOf(state, person).id)
    .filter(({ name }) => name === '总经办')
    .flatMap(({ id }) => peopleIn(state, id))
    .find(one => userOf(state, one).id === params.number('approveruserid'))
  if (!approver) throw new Refusal('请选择总经办的审批人')
  return [stepOf(approver)]
}

/** Of somebody who has still to decide, or has. */
export const stepOf = ({ id: approverId }: Person, isAgreed?: boolean, reason = '', at = ''): Step =>
  ({ name: '', approverId, copyIds: [], ...(isAgreed !== undefined && { decision: { isAgreed, reason, at } }) })

/** Money is kept in cents. */
export function centsIn({ params }: MemberCall, name: string) {
  const cents = Math.round(params.number(name) * 100)
  if (cents < 0) throw new Refusal('金额不能小于0')
  return cents
}

/** How the app calls what `statusOf` tells. */
export const wageStatus = [0, 1, -1]

/** The tab of an approver's list that a status asks for. */
export const tabIn = ({ params }: MemberCall) => wageStatus.indexOf(params.number('status'))
