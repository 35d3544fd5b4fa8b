import type { Feature, MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'

declare module '../../state' {
  interface State {
    users: User[]
    identities: Identity[]
    persons: Person[]
    seats: Seat[]
  }
}

export interface User {
  id: number
  /** Empty once the account is cancelled. */
  phone: string
  password: string
  name: string
  /** 0 man, 1 woman, 2 not told. */
  sex: number
  idNumber: string
  birthDate: string
  /** Absent until the user has filled it in. */
  home?: { location: { id: number | string; name: string }[]; address: string }
  /** Path of the picture. */
  avatar?: string
  /** The place in which the user works now. */
  personId?: number
}

/** A user's belonging to a company: the `org_identities_id` of the operations. */
export interface Identity {
  id: number
  userId: number
  companyId: number
  leftAt?: string
  /** Of somebody who had left and was taken back on. */
  away?: { from: string; to: string }[]
}

/** The last one runs the service for all companies. */
export const roles = { 1: '超级管理员', 7: '部门经理', 9: '项目经理', 14: '材料管理', 36: '工人', 110: '平台运营' }

/** A place that a user holds in a company (`projectId` 0) or in one of its projects: `person_id` and `org_self_person_id`. */
export interface Person {
  id: number
  identityId: number
  projectId: number
  role: keyof typeof roles
  /** Above 0 for management. */
  rank: number
  joinedAt: string
  leftAt?: string
}

/**
 * Where in the tree of their place somebody stands. The first is their main department. One can stand in several, so
 * trees number their people by seats.
 */
export interface Seat {
  id: number
  personId: number
  /** The department or post, 0 while the project has no tree. */
  nodeId: number
  position: string
  /** Leads the department or post; the first who does holds it. */
  isLeader: boolean
  /** Whom they answer to. */
  superiorId?: number
  sort?: number
}

/** What somebody is taken on for. */
export type Job = Pick<Person, 'projectId' | 'role' | 'rank'> & Pick<Seat, 'nodeId' | 'position'> & Partial<Seat>

export const people: Feature = { tables: ['users', 'identities', 'persons', 'seats'] }

export const isManager = (person: Person) => person.role !== 36
export const isAdministrator = (person: Person) => person.role === 1
export const isOperator = (person: Person) => person.role === 110

/** For what concerns companies other than the caller's own. */
export function needOperator({ person }: MemberCall) {
  if (!isOperator(person)) throw new Refusal('只有平台运营人员可以操作')
}

export const identitiesOf = (state: State, user: User) =>
  state.identities.filter(identity => identity.userId === user.id && !identity.leftAt)

/** Somebody without any company has left none. */
export const hasLeft = (state: State, user: User) =>
  state.identities.some(identity => identity.userId === user.id) && identitiesOf(state, user).length === 0

export const personsOf = (state: State, identity: Identity) =>
  state.persons.filter(person => person.identityId === identity.id && !person.leftAt)

export const seatsOf = (state: State, person: Person) => state.seats.filter(({ personId }) => personId === person.id)
export const mainSeat = (state: State, person: Person) => seatsOf(state, person)[0]!

export const ownPersons = (state: State, user: User) =>
  identitiesOf(state, user).flatMap(identity => personsOf(state, identity))

/** The last place that somebody takes is the one in which they open the app. */
export function takePlace(state: State, user: User, companyId: number, { projectId, role, rank, ...seat }: Job) {
  const identity = identitiesOf(state, user).find(identity => identity.companyId === companyId)
    ?? state.add<Identity>(state.identities, { userId: user.id, companyId })
  const joinedAt = state.now().format(TIME)
  const person = state.add<Person>(state.persons, { identityId: identity.id, projectId, role, rank, joinedAt })
  state.add<Seat>(state.seats, { personId: person.id, isLeader: false, ...seat })
  user.personId = person.id
  return person
}

/** Ends one place of somebody. Whoever has no other has left the company. */
export function leavePlace(state: State, person: Person) {
  person.leftAt = state.now().format(TIME)
  const identity = one(state.identities, person.identityId)
  if (!personsOf(state, identity).length) identity.leftAt = person.leftAt
}

/** Neither the place nor the company has been left. */
export const isEmployed = (state: State, person: Person) => !person.leftAt && !one(state.identities, person.identityId).leftAt

export function currentPerson(state: State, user: User, personId = user.personId): Person | undefined {
  const persons = ownPersons(state, user)
  return persons.find(person => person.id === personId) ?? persons[0]
}

export const userOf = (state: State, person: Person) =>
  one(state.users, one(state.identities, person.identityId).userId)

export const nameOf = (state: State, personId: number) => userOf(state, one(state.persons, personId)).name

export const companyOf = (state: State, person: Person) =>
  one(state.companies, one(state.identities, person.identityId).companyId)

/** In a project identity only the people of that project are in view, in a company identity those of the whole company. */
export const isInView = (state: State, viewer: Person, person: Person) =>
  companyOf(state, viewer) === companyOf(state, person) && [0, person.projectId].includes(viewer.projectId)

export const userByPhone = (state: State, phone: string) => state.users.find(user => user.phone === phone)

/** Nobody can act in the name of another: an id from a request must be one of the caller's own places. */
export function ownPerson(state: State, user: User, personId: number) {
  const person = ownPersons(state, user).find(({ id }) => id === personId)
  if (!person) throw new Refusal('身份不存在')
  return person
}
