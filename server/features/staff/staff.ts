import { get, post, Reply, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, isAdministrator, mainSeat, roles, type Identity, type Person, type User } from '../account/people'
import { mayUse, mustUse } from '../organisation/menu'
import { upwards, type Company } from '../organisation/organisation'
import { dismiss, personToLetGo } from '../organisation/orgPeople'
import { namedCompany } from '../organisation/orgTree'
import { may, mustManage } from '../organisation/rights'

declare module '../account/people' {
  interface Person {
    /** What a super administrator can grant to a department manager. */
    hasExtraRight?: boolean
  }
}

/** The staff lists of a company, its leavers included, and what becomes of the people in them. */
export const staff: Feature = {
  operations: [
    get('user/list', call => {
      const hasLeft = call.params.number('status') === 5
      const found = withName(call, membersInView(call).filter(({ identity }) => Boolean(identity.leftAt) === hasLeft))
      return may(call.state, call.person, 'viewCompany')
        ? { is_office: 1, user_data: byDepartment(call.state, found) }
        : { is_office: 0, user_data: found.map(({ user }) => ({ Name: user.name })) }
    }),

    get('signed/getusertype', call => {
      if (!mayUse(call.state, call.person, 'renyuanguanli')) return { status: 0 }
      const groups = staffByDepartment(call)
      return { status: 1, data: groups, user_data: groups }
    }),

    get('user/one', call => ({ user: describe(call.state, memberInView(call, call.params.number('id'))) })),

    post('user/modifyauth', call => {
      const { person, identity } = memberInView(call, call.params.number('id'))
      if (!isAdministrator(call.person)) throw new Refusal('只有超级管理员可以指定权限')
      if (person.role !== 7 || identity.leftAt) throw new Refusal('不能为该员工指定权限')
      person.hasExtraRight = call.params.number('auth') === 1
      return new Reply(null, { message: person.hasExtraRight ? '已授予权限' : '已取消权限' })
    }),

    post('user/modifyleave', call => {
      const { person } = memberInView(call, call.params.number('id'))
      dismiss(call.state, personToLetGo(call, person.id))
      return new Reply(null, { message: '解聘成功' })
    }),

    post('user/savestatus', call => {
      const { identity, person } = memberInView(call, call.params.number('userid'))
      if (!identity.leftAt) throw new Refusal('该员工没有离职')
      mustManage(call, person)
      takeBack(call.state, identity)
    }),

    post('v5/org-self-person/index', call => {
      const { state, params } = call
      const keyword = params.text('keyword', '')
      return membersOf(state, namedCompany(call))
        .filter(member => isSeen(call, member))
        .map(({ identity, person, user }) => ({
          id: person.id,
          name: user.name,
          dept_name: departmentOf(state, person),
          position: mainSeat(state, person).position,
          is_dept_leader: mainSeat(state, person).isLeader ? 1 : 0,
          is_admin: isAdministrator(person) ? 1 : 0,
          is_del: identity.leftAt ? 1 : 0,
          is_del_text: identity.leftAt ? '已离职' : '在职',
          regtime: person.joinedAt,
        }))
        .filter(({ name, dept_name }) => name.includes(keyword) || dept_name.includes(keyword))
    }),
  ],
}

/** Somebody's belonging to a company, with the place that stands for it. */
interface Member {
  identity: Identity
  person: Person
  user: User
}

function membersOf(state: State, { id }: Company): Member[] {
  // Who left and registered again belongs by the newer identity.
  const byUser = new Map(state.identities.filter(({ companyId }) => companyId === id).map(identity => [identity.userId, identity]))
  return [...byUser.values()].map(identity => {
    const places = state.persons.filter(({ identityId }) => identityId === identity.id)
    return { identity, person: places.find(({ leftAt }) => !leftAt) ?? places.at(-1)!, user: one(state.users, identity.userId) }
  })
}

/** Without a look at the whole company people manage those of their own project. */
const isSeen = ({ state, person: viewer }: MemberCall, { person }: Member) =>
  may(state, viewer, 'viewCompany') || person.projectId === viewer.projectId

function membersInView(call: MemberCall) {
  mustUse(call, 'renyuanguanli')
  return membersOf(call.state, companyOf(call.state, call.person)).filter(member => isSeen(call, member))
}

/** People of these pages are named by their accounts. */
export function memberInView(call: MemberCall, userId: number) {
  const member = membersInView(call).find(({ user }) => user.id === userId)
  if (!member) throw new Refusal('该员工不在您的公司')
  return member
}

const withName = ({ params }: MemberCall, members: Member[]) =>
  members.filter(({ user }) => user.name.includes(params.text('search', '')))

export function departmentOf(state: State, person: Person) {
  const department = [...upwards(state, mainSeat(state, person).nodeId)].find(({ nodeType }) => nodeType === 1)
  return department?.name ?? one(state.projects, person.projectId).name
}

function byDepartment(state: State, members: Member[]) {
  const groups = new Map<string, { ID: number; Name: string }[]>()
  for (const { person, user } of members) {
    const name = departmentOf(state, person)
    groups.set(name, [...groups.get(name) ?? [], { ID: user.id, Name: user.name }])
  }
  return [...groups].map(([Name, user_data]) => ({ Name, user_data }))
}

/** Whoever works there now. */
export const staffByDepartment = (call: MemberCall) =>
  byDepartment(call.state, withName(call, membersInView(call).filter(({ identity }) => !identity.leftAt)))

const describe = (state: State, { person, user }: Member) => ({
  ID: user.id,
  Name: user.name,
  Phone: user.phone,
  UserID: user.idNumber,
  Address: user.home ? [...user.home.location.map(({ name }) => name), user.home.address].join('') : '',
  Sex: user.sex,
  BirthDate: user.birthDate,
  Regtime: person.joinedAt,
  orgname: companyOf(state, person).name,
  dname: departmentOf(state, person),
  typename: mainSeat(state, person).position || roles[person.role],
  TypeID: person.role,
  auth: person.hasExtraRight ? 1 : 0,
})

/** Whoever returns takes up the places that they held to the end. */
function takeBack(state: State, identity: Identity) {
  for (const person of state.persons) {
    if (person.identityId === identity.id && person.leftAt === identity.leftAt) delete person.leftAt
  }
  identity.away = [...identity.away ?? [], { from: identity.leftAt!, to: state.now().format(TIME) }]
  delete identity.leftAt
  state.reinstatements = state.reinstatements.filter(({ userId }) => userId !== identity.userId)
}
