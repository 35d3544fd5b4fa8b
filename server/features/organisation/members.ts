import { get, post, type Feature, type MemberCall } from '../../feature'
import { REFUSED, Refusal } from '../../refusal'
import { one } from '../../state'
import {
  companyOf, isAdministrator, isEmployed, isManager, mainSeat, ownPersons, seatsOf, takePlace, userByPhone, userOf, type Person,
  type Seat, type User,
} from '../account/people'
import type { OrgNode } from './organisation'
import { namedCompany } from './orgTree'
import { positionsAt } from './positions'
import { letManage, mayManage, nodeToChange, personToChange } from './rights'

/** How people are taken into departments and posts, and what is changed of them there. */
export const members: Feature = {
  operations: [
    get('v5/org-self-person/group-employee', call => {
      const users = call.state.persons.filter(person => isColleague(call, person)).map(person => userOf(call.state, person))
      return [...new Set(users)].map(({ id, name, phone }) => ({ id, name, mobile: phone }))
    }),

    post('v5/org-self-node/resolve-member-parent', call => {
      const { state, params } = call
      if (params.number('template_id') !== namedCompany(call).templateId) throw new Refusal('组织架构模板不存在')
      const { nodeId } = mainSeat(state, personToChange(call, params.number('person_id')))
      return { node_id: nodeId, node_name: one(state.nodes, nodeId).name }
    }),

    post('v5/org-self-person/info', call => {
      const { state, params } = call
      const node = nodeToChange(call, params.number('node_id'))
      const { person, seat } = memberAt(call, node)
      const { name, phone } = userOf(state, person)
      return {
        name,
        mobile: phone,
        direct_user_identity_id: seat.superiorId ?? null,
        is_dept_leader: seat.isLeader ? 1 : 0,
        is_admin: isAdministrator(person) ? 1 : 0,
        is_set_org: mayManage(state, person, node) ? 1 : 0,
        org_self_pos_id: positionsAt(state, node).find(position => position.name === seat.position)?.id ?? null,
        node_name: node.name,
        is_major_dept: mainSeat(state, person) === seat ? 1 : 0,
      }
    }),

    post('v5/org-self-person/add', call => {
      const { state, params } = call
      const node = nodeToChange(call, params.number('node_id'))
      const isSet = (name: string) => params.number(name, 0) === 1
      const facts = {
        position: one(positionsAt(state, node), params.number('org_self_pos_id')).name,
        isLeader: isSet('is_dept_leader'),
        superiorId: params.has('direct_user_identity_id') ? params.number('direct_user_identity_id') : undefined,
      }
      const superior = state.persons.find(({ id }) => id === facts.superiorId)
      if (facts.superiorId && !(superior && isColleague(call, superior))) throw new Refusal('直属领导不在您的公司')

      const known = params.has('id') ? memberAt(call, node) : undefined
      mustBeAllowed(call, known?.person, node)
      if (known) correct(call, userOf(state, known.person))
      const { person, seat } = known ?? takeOn(call, node, facts)
      Object.assign(seat, facts)

      // A further department takes nothing away that somebody has already.
      if (known || isSet('is_admin')) appoint(person, isSet('is_admin'))
      const mayShape = isSet('is_set_org') || (!known && mayManage(state, person, node))
      if (!isAdministrator(person) && mayShape !== mayManage(state, person, node)) letManage(state, person, mayShape)
      const others = state.seats.filter(other => other !== seat)
      state.seats = isSet('is_major_dept') ? [seat, ...others] : [...others, seat]
    }),
  ],
}

const isColleague = ({ state, person }: MemberCall, other: Person) =>
  isEmployed(state, other) && companyOf(state, other) === companyOf(state, person)

function memberAt(call: MemberCall, { id: nodeId }: OrgNode) {
  const person = personToChange(call, call.params.number('id'))
  const seat = seatsOf(call.state, person).find(seat => seat.nodeId === nodeId)
  if (!seat) throw new Refusal('该成员不在此部门')
  return { person, seat }
}

/** Only administrators appoint others, and only managers let others shape the organisation. */
function mustBeAllowed({ state, params, person: caller }: MemberCall, person: Person | undefined, node: OrgNode) {
  const changes = (name: string, isNow: boolean | undefined) => (params.number(name, 0) === 1) !== Boolean(isNow)
  if (changes('is_admin', person && isAdministrator(person))) {
    if (!isAdministrator(caller)) throw new Refusal('只有超级管理员可以设置管理员')
    if (person === caller) throw new Refusal('不能取消自己的管理员身份')
  }
  if (changes('is_set_org', person && mayManage(state, person, node)) && !isManager(caller)) {
    throw new Refusal('只有管理人员可以设置组织架构权限')
  }
}

function appoint(person: Person, isAdmin: boolean) {
  if (isAdmin) Object.assign(person, { role: 1, rank: 9 })
  else if (isAdministrator(person)) Object.assign(person, { role: 36, rank: 0 })
}

function mobileOf({ params }: MemberCall) {
  const phone = params.text('mobile')
  if (!/^1[3-9]\d{9}$/.test(phone)) throw new Refusal('手机号格式不正确')
  return phone
}

function correct(call: MemberCall, user: User) {
  const phone = mobileOf(call)
  if (![user, undefined].includes(userByPhone(call.state, phone))) throw new Refusal('该手机号已被他人使用')
  Object.assign(user, { phone, name: call.params.text('name') })
}

/** Whoever has no account yet gets one, and sets its password by SMS. */
function takeOn(call: MemberCall, node: OrgNode, facts: Pick<Seat, 'position' | 'isLeader'>) {
  const { state, params, person: caller } = call
  const { id: nodeId, projectId, nodeType } = node
  const leaders = state.seats.filter(seat => seat.nodeId === nodeId && seat.isLeader).map(seat => one(state.persons, seat.personId))
  if (facts.isLeader && leaders.some(leader => isColleague(call, leader))) {
    throw new Refusal(`该${nodeType === 1 ? '部门' : '岗位'}已有任职者`, REFUSED, { is_dept_leader: 0 })
  }
  const phone = mobileOf(call)
  const user = userByPhone(state, phone)
    ?? state.add<User>(state.users, { phone, password: '', name: params.text('name'), sex: 2, idNumber: '', birthDate: '' })

  const colleague = ownPersons(state, user).find(person => isColleague(call, person) && person.projectId === projectId)
  if (!colleague) {
    const person = takePlace(state, user, companyOf(state, caller).id, { projectId, nodeId, role: 36, rank: 0, ...facts })
    return { person, seat: mainSeat(state, person) }
  }
  if (seatsOf(state, colleague).some(seat => seat.nodeId === nodeId)) throw new Refusal('该成员已在此部门')
  return { person: colleague, seat: state.add<Seat>(state.seats, { personId: colleague.id, nodeId, ...facts }) }
}
