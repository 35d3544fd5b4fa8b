import type { Feature } from '../../feature'
import { one, type State } from '../../state'
import type { TemplateNode } from '../registration/companyTemplates'

declare module '../../state' {
  interface State {
    companies: Company[]
    projects: Project[]
    nodes: OrgNode[]
  }
}

/** What people can belong to, by the numbers of the registration form: a company, department, work group, team or other. */
export type OrganisationKind = 1 | 2 | 3 | 4 | 5

export interface Company {
  id: number
  kind: OrganisationKind
  name: string
  /** Unified credit code. */
  code: string
  email: string
  /** What the company said of its business when it registered; 0 for nothing. */
  natureId: number
  specialtyIds: number[]
  /** The company that another kind of organisation belongs to, and whose projects it works in; 0 for none. */
  parentId: number
  /** `identities_id` and `template_id`, by which the organisation pages name the company's tree. */
  organisationId: number
  templateId: number
}

/** A point in the coordinates of the map service. */
export interface Point {
  longitude: number
  latitude: number
}

export interface Project {
  id: number
  companyId: number
  name: string
  address: string
  /** Where people sign in, and how many metres around it. */
  position: Point
  signRange: number
  /** Whoever works here must have passed the safety exam. */
  needsExam: boolean
  /** `org_pm_project_id`: the organisation of its own, 0 while it has none. */
  organisationId: number
}

/** A department or post of a company's tree (`projectId` 0) or of a project's own tree. */
export interface OrgNode {
  id: number
  companyId: number
  projectId: number
  /** 0 at the top. */
  parentId: number
  name: string
  /** 1 department, 2 post. */
  nodeType: 1 | 2
  /** A department that counts as a division of its own. */
  isDivision: boolean
  teamKind: '' | 'team' | 'class' | 'group'
  workTypes: string[]
  sort?: number
}

/** Siblings stand in the order in which they came, until somebody arranges them. */
interface Sibling {
  id: number
  sort?: number
}

export const organisation: Feature = { tables: ['companies', 'projects', 'nodes'] }

export const inOrder = <Row extends Sibling>(rows: Row[]) => [...rows].sort((a, b) => (a.sort ?? a.id) - (b.sort ?? b.id))

/** The numbers of one sequence: whoever comes later stands behind them. */
export function arrange(state: State, rows: Sibling[]) {
  for (const row of rows) row.sort = state.newId()
}

/** Grows a tree by a department, or by what `more` makes of it. */
export const addNode = (
  state: State,
  { id: parentId, companyId, projectId }: Pick<OrgNode, 'id' | 'companyId' | 'projectId'>,
  name: string,
  more: Partial<OrgNode> = {},
) => state.add<OrgNode>(state.nodes, {
  companyId, projectId, parentId, name, nodeType: 1, isDivision: false, teamKind: '', workTypes: [], ...more,
})

/** Gives a project a tree of its own. */
export function openOffice(state: State, project: Project, name: string) {
  project.organisationId = state.newId()
  return addNode(state, { id: 0, companyId: project.companyId, projectId: project.id }, name)
}

/** A department or post, and those above it. */
export function* upwards(state: State, nodeId: number) {
  for (let id = nodeId; id;) {
    const node = one(state.nodes, id)
    yield node
    id = node.parentId
  }
}

/** A department or post with all that lies below it. */
export const withBranches = (state: State, node: OrgNode): OrgNode[] =>
  [node, ...state.nodes.filter(({ parentId }) => parentId === node.id).flatMap(child => withBranches(state, child))]

export const companyNodes = (state: State, companyId: number) =>
  state.nodes.filter(node => node.companyId === companyId && node.projectId === 0)

export const topNode = (state: State, companyId: number) => companyNodes(state, companyId).find(node => !node.parentId)

export const projectsOf = (state: State, { id, parentId }: Company) =>
  state.projects.filter(project => project.companyId === id || project.companyId === parentId)

/** Starts an organisation with the departments and posts of a template. */
export function found(state: State, facts: Pick<Company, 'name' | 'kind'> & Partial<Company>, departments: TemplateNode[] = []) {
  const ids = { organisationId: state.newId(), templateId: state.newId() }
  const company = state.add(state.companies, { code: '', email: '', natureId: 0, specialtyIds: [], parentId: 0, ...ids, ...facts })

  function grow(id: number, nodes: TemplateNode[]) {
    for (const { name, is_position, children } of nodes) {
      const place = { id, companyId: company.id, projectId: 0 }
      grow(addNode(state, place, name, { nodeType: is_position ? 2 : 1 }).id, children)
    }
  }
  grow(0, [{ id: 0, name: company.name, is_position: 0, children: departments }])
  return company
}

/** Metres between two points. */
export function distance(a: Point, b: Point) {
  const radians = (degrees: number) => degrees * Math.PI / 180
  const height = Math.sin(radians(a.latitude - b.latitude) / 2) ** 2
    + Math.cos(radians(a.latitude)) * Math.cos(radians(b.latitude)) * Math.sin(radians(a.longitude - b.longitude) / 2) ** 2
  return 2 * 6378137 * Math.asin(Math.sqrt(height))
}
