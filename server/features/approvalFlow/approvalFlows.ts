import type { Feature } from '../../feature'
import { one, type State } from '../../state'
import { companyOf, isAdministrator, isEmployed, mainSeat, type Person } from '../account/people'
import { upwards } from '../organisation/organisation'

declare module '../../state' {
  interface State { processes: Process[] }
}

/** A company (`projectId` 0) or project; with `departmentId` a department that has flows of its own. */
export interface FlowPlace {
  companyId: number
  projectId: number
  departmentId: number
}

/** Who approves one type of request of one type of staff. */
export interface Process extends FlowPlace {
  id: number
  type: number
  staffType: number
  /** What the settings show. A change replaces the list. */
  branches: readonly Branch[]
  /** What requests follow: the same list once the changes are published. */
  published: readonly Branch[]
}

/** A way from the applicant through the approvers to the end: the `try_flowid` of the operations. */
export interface Branch {
  id: number
  nodes: FlowNode[]
}

export const Area = { condition: 1, applicant: 2, approver: 3, end: 5 } as const

export interface FlowNode {
  id: number
  area: (typeof Area)[keyof typeof Area]
  name: string
  /** Whose approval it asks for: the direct leader's (2), the department manager's (3) or anybody's (0). */
  staffType: 0 | 2 | 3
  approvers?: Choice
  copies?: Choice
  /** Of the requests that take this way. */
  condition?: Condition
}

/** The leader whom the node asks for (1), these people (2), or whoever leads these departments or holds these posts (3). */
export interface Choice {
  by: 1 | 2 | 3
  ids: number[]
}

/** On the days of a leave, or else on an amount. */
export interface Condition {
  symbol: string
  values: number[]
}

type Comparison = (measure: number, value: number, other: number) => boolean

export const comparisons: Record<string, { name: string; holds: Comparison }> = {
  '<': { name: '小于', holds: (measure, value) => measure < value },
  '<=': { name: '小于等于', holds: (measure, value) => measure <= value },
  '=': { name: '等于', holds: (measure, value) => measure === value },
  '>=': { name: '大于等于', holds: (measure, value) => measure >= value },
  '>': { name: '大于', holds: (measure, value) => measure > value },
  '&': { name: '介于', holds: (measure, from, to) => measure >= from && measure <= to },
}

export const approvalFlows: Feature = {
  tables: ['processes'],

  seed(state, { contractor, administrator, managerInOffice, managerOnSite }) {
    beginFlows(state, { companyId: contractor.id, projectId: 0, departmentId: 0 })
    for (const { nodes } of state.processes.filter(({ type }) => type === 7).flatMap(({ branches }) => branches)) {
      nodes.splice(-1, 0, newNode(state, Area.approver, {
        name: '人事审批',
        approvers: { by: 2, ids: [administrator.personId!, managerInOffice.id] },
        copies: { by: 2, ids: [administrator.personId!, managerOnSite.id] },
      }))
    }
  },
}

const flowTypes = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12]
const staffTypes = [1, 2]
/** Up to so many days, or such an amount, the direct leader decides alone. */
const limits: Record<number, number> = { 1: 3, 9: 5000, 12: 20000 }

/** What a company starts with. */
export function beginFlows(state: State, place: FlowPlace) {
  for (const type of flowTypes) {
    for (const staffType of staffTypes) {
      const limit = limits[type]
      const branches = limit
        ? [newBranch(state, [2], { symbol: '<=', values: [limit] }), newBranch(state, [2, 3], { symbol: '>', values: [limit] })]
        : [newBranch(state, [2])]
      state.add(state.processes, { ...place, type, staffType, branches, published: branches })
    }
  }
}

export const newBranch = (state: State, leaders: (2 | 3)[], condition?: Condition): Branch => ({
  id: state.newId(),
  nodes: [
    ...condition ? [newNode(state, Area.condition, { condition })] : [],
    newNode(state, Area.applicant),
    ...leaders.map(staffType => newNode(state, Area.approver, { name: leaderNames[staffType], staffType, approvers: { by: 1, ids: [] } })),
    newNode(state, Area.end),
  ],
})

const leaderNames = { 2: '直属领导', 3: '部门经理' }

export const newNode = (state: State, area: FlowNode['area'], more: Partial<FlowNode> = {}): FlowNode =>
  ({ id: state.newId(), area, name: '', staffType: 0, ...more })

export const processesAt = (state: State, { companyId, projectId, departmentId }: FlowPlace) => state.processes.filter(process =>
  process.companyId === companyId && process.projectId === projectId && process.departmentId === departmentId)

export type PeopleAt = (state: State, applicant: Person, node: FlowNode) => Person[]

export const approversAt: PeopleAt = (state, applicant, { approvers, staffType }) =>
  approvers?.by === 1 ? leaderOf(state, applicant, staffType === 3) : peopleIn(state, approvers)

export const copiedAt: PeopleAt = (state, _, { copies }) => peopleIn(state, copies)

const peopleIn = (state: State, { by, ids }: Choice = { by: 2, ids: [] }) =>
  by === 3 ? ids.flatMap(id => leadersAt(state, id)) : state.persons.filter(person => ids.includes(person.id) && isEmployed(state, person))

/** Whoever leads a department or holds a post. */
const leadersAt = (state: State, nodeId: number) => state.seats
  .filter(seat => seat.nodeId === nodeId && seat.isLeader)
  .map(({ personId }) => one(state.persons, personId))
  .filter(person => isEmployed(state, person))

/** The leader of the nearest department, and the administrators above the last one. Crews have leaders, but no managers. */
export function leaderOf(state: State, applicant: Person, needsManager: boolean) {
  for (const { id, teamKind } of upwards(state, mainSeat(state, applicant).nodeId)) {
    const leader = leadersAt(state, id).find(person => person !== applicant)
    if (leader && !(needsManager && teamKind)) return [leader]
  }
  const company = companyOf(state, applicant)
  return state.persons.filter(person => isAdministrator(person) && companyOf(state, person) === company)
}
