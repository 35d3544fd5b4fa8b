/*
 * Decides who may see and change the organisation of a company and its projects. Grants tie a
 * right to a person or a department, and may searches them, after letting administrators through.
 * mayManage chooses the right by whether the target belongs to a project. nodeToChange and
 * personToChange find a target, check it against the caller and hand it out, or throw a Refusal.
 */
import type { Feature, MemberCall } from '../feature'
import { Refusal } from '../refusal'
import { one, type State } from '../state'
import { upwards, type OrgNode } from './organisation'
import { companyOf, isAdministrator, isEmployed, seatsOf, type Person } from './people'

declare module '../state' {
  interface State { grants: Grant[] }
}

/** What can be granted, under the numbers and names of the permission pages. */
export const rights = {
  viewCompany: { ID: 11, Name: '查看企业组织架构' },
  editCompany: { ID: 12, Name: '编辑企业组织架构' },
  editProjects: { ID: 13, Name: '编辑项目组织架构' },
  addProjects: { ID: 14, Name: '新建项目组织架构' },
  setApprovals: { ID: 15, Name: '审批流程配置' },
}
/**
 * Taken from the keys above, so a new entry there is at once a right that can be granted.
 */
type Right = keyof typeof rights

/** To one person, or to everybody in a department and below it. */
interface Grant {
  id: number
  right: Right
  /**
   * A grant with neither personId nor nodeId reaches nobody: may compares the first directly and
   * skips an undefined second.
   */
  personId?: number
  nodeId?: number
}

export const organisationRights: Feature = {
  tables: ['grants'],

  seed(state, { managerInOffice, managerOnSite }) {
    const grant = ({ id: personId }: Person, ...granted: Right[]) => {
      for (const right of granted) state.add(state.grants, { personId, right })
    }
    grant(managerInOffice, 'viewCompany', 'editProjects', 'addProjects', 'setApprovals')
    grant(managerOnSite, 'viewCompany', 'editProjects')
  },
}

export function may(state: State, person: Person, right: Right) {
  if (isAdministrator(person)) return true
  // Walks from each seat up the tree, so a grant on a department reaches whoever sits in a node
  // below it.
  const departments = seatsOf(state, person).flatMap(({ nodeId }) => [...upwards(state, nodeId)].map(({ id }) => id))
  return state.grants.some(grant => grant.right === right && (
    grant.personId === person.id || (grant.nodeId !== undefined && departments.includes(grant.nodeId))))
}

/** On site people manage their own project only. */
export const mayManage = (state: State, person: Person, { projectId }: Pick<OrgNode, 'projectId'>) => projectId
  ? may(state, person, 'editProjects') && [0, projectId].includes(person.projectId)
  : may(state, person, 'editCompany')

function mustManage({ state, params, person }: MemberCall, tree: Pick<OrgNode, 'projectId'>) {
  const type = tree.projectId ? 2 : 1
  // org_type may be left out, as it defaults to the type that the target has. For a target with
  // projectId 7 that is 2, and a sent 1 is refused.
  if (params.number('org_type', type) !== type) throw new Refusal('组织架构类型不符')
  // With projectId 7 the caller needs editProjects and a projectId of 0 or 7; this second
  // condition binds administrators too. With projectId 0, editCompany decides.
  if (!mayManage(state, person, tree)) throw new Refusal(`您没有编辑${tree.projectId ? '项目' : '企业'}组织架构的权限`)
}

/** A department or post that the caller may change. */
export function nodeToChange(call: MemberCall, id: number) {
  const { state, person } = call
  // Narrowed to the caller's company before the search, so the id of a foreign node is treated
  // like one that doesn't exist.
  const node = one(state.nodes.filter(({ companyId }) => companyId === companyOf(state, person).id), id)
  mustManage(call, node)
  return node
}

/** Somebody whose place the caller may change. */
export function personToChange(call: MemberCall, id: number) {
  const { state, person: caller } = call
  const person = one(state.persons, id)
  // The companies are compared as objects, which works as long as companyOf hands back the same
  // object for the same company.
  if (companyOf(state, person) !== companyOf(state, caller) || !isEmployed(state, person)) throw new Refusal('该成员不在您的公司')
  mustManage(call, person)
  return person
}
