import type { Feature, MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { companyOf, isAdministrator, isEmployed, seatsOf, type Person } from '../account/people'
import { functionsOfForemen, functionsOfRole, rights, type Right } from './functions'
import { upwards, type OrgNode } from './organisation'

declare module '../../state' {
  interface State { grants: Grant[] }
}

/** What has been granted to one person, in place of what their role brings; or to everybody in a department and below it. */
interface Grant {
  id: number
  personId?: number
  nodeId?: number
  /** Of functions and rights. */
  functionIds: number[]
}

export const organisationRights: Feature = {
  tables: ['grants'],

  seed(state, { managerInOffice, managerOnSite, foremanOnSite, financier, buyerInOffice }) {
    const add = (person: Person, ...more: Right[]) => grant(state, { personId: person.id }, [
      ...functionsOfRole(person), ...more.map(right => rights[right].ID),
    ])
    add(managerInOffice, 'viewCompany', 'editProjects', 'addProjects', 'setApprovals')
    add(managerOnSite, 'viewCompany', 'editProjects')
    add(financier, 'viewCompany')
    add(buyerInOffice, 'viewCompany')
    grant(state, { personId: foremanOnSite.id }, [...functionsOfRole(foremanOnSite), ...functionsOfForemen()])
  },
}

type Subject = Pick<Grant, 'personId' | 'nodeId'>

const grantOf = (state: State, { personId, nodeId }: Subject) =>
  state.grants.find(grant => grant.personId === personId && grant.nodeId === nodeId)

/** Takes the place of whatever the person or department had before. */
export function grant(state: State, subject: Subject, functionIds: number[]) {
  const before = grantOf(state, subject)
  if (before) before.functionIds = functionIds
  else state.add(state.grants, { ...subject, functionIds })
}

/** What the person or department has of its own; administrators always have all that their role brings. */
export function ownFunctions(state: State, subject: Person | OrgNode) {
  if (!('role' in subject)) return grantOf(state, { nodeId: subject.id })?.functionIds ?? []
  const granted = isAdministrator(subject) ? undefined : grantOf(state, { personId: subject.id })
  return granted?.functionIds ?? functionsOfRole(subject)
}

/** The ids of all functions and rights that somebody has, also through their departments. */
export function grantedTo(state: State, person: Person) {
  const departments = seatsOf(state, person).flatMap(({ nodeId }) => [...upwards(state, nodeId)])
  return new Set([person, ...departments].flatMap(subject => ownFunctions(state, subject)))
}

export const may = (state: State, person: Person, right: Right) => grantedTo(state, person).has(rights[right].ID)

/** On site people manage their own project only. */
export const mayManage = (state: State, person: Person, { projectId }: Pick<OrgNode, 'projectId'>) => projectId
  ? may(state, person, 'editProjects') && [0, projectId].includes(person.projectId)
  : may(state, person, 'editCompany')

/** Lets somebody shape the tree in which they stand, or no longer. */
export function letManage(state: State, person: Person, isAllowed: boolean) {
  const ids = (person.projectId ? [rights.editProjects] : [rights.viewCompany, rights.editCompany]).map(({ ID }) => ID)
  const others = ownFunctions(state, person).filter(id => !ids.includes(id))
  grant(state, { personId: person.id }, isAllowed ? [...others, ...ids] : others)
}

export function mustManage({ state, params, person }: MemberCall, tree: Pick<OrgNode, 'projectId'>) {
  const type = tree.projectId ? 2 : 1
  if (params.number('org_type', type) !== type) throw new Refusal('组织架构类型不符')
  if (!mayManage(state, person, tree)) throw new Refusal(`您没有编辑${tree.projectId ? '项目' : '企业'}组织架构的权限`)
}

/** A department or post that the caller may change. */
export function nodeToChange(call: MemberCall, id: number) {
  const { state, person } = call
  const node = one(state.nodes.filter(({ companyId }) => companyId === companyOf(state, person).id), id)
  mustManage(call, node)
  return node
}

/** Somebody whose place the caller may change. */
export function personToChange(call: MemberCall, id: number) {
  const { state, person: caller } = call
  const person = one(state.persons, id)
  if (companyOf(state, person) !== companyOf(state, caller) || !isEmployed(state, person)) throw new Refusal('该成员不在您的公司')
  mustManage(call, person)
  return person
}
