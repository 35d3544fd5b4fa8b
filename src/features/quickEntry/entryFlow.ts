/*
 * Reads and saves the chain of people who approve a worker's entry, and decides for each node what
 * the form may show and change. The server's answer is first brought into one shape without gaps;
 * the rules then work on plain nodes and on whether the company has fixed its legal person. That
 * lock takes precedence: a locked legal node can't be picked and doesn't count as lacking an
 * approver. assign and moveNode change the nodes they are given in place, and saveFlow sends the
 * list in its present order.
 */
import { recordOf, settingsOf } from '@/common/answers'
import { api } from '@/common/api'
import type { OrgNode } from '@/features/organisation/orgNode'
import { isPerson, personId } from '@/features/organisation/people'
import { ofCompany } from './context'

/** A chosen person, whoever made the code, whoever has a role in the team, or the legal person. */
export type ApproverMode = 'specified' | 'auto_superior' | 'auto_team_role' | 'auto_legal'

/** One of those who approve that a worker enters, one after the other. */
export interface EntryFlowNode {
  key?: string
  name?: string
  /** The place in the contract that this approver signs. */
  sign_placeholder?: string
  approver_mode?: ApproverMode
  team_role?: string
  approver_person_id?: number
  approver_name?: string
}

export interface EntryApprovalFlow {
  nodes: EntryFlowNode[]
  warnings: string[]
  /** The company has set who signs for it; nobody can choose that here. */
  isLegalLocked: boolean
  legalSource: string
  legalName: string
}

export interface FlowPlace {
  companyId: number
  projectId: number
  specialtyId: number
}

/**
 * The specialty goes out as `id`, and project 0, the company itself, is left out rather than sent
 * as 0.
 */
const questionOf = ({ companyId, projectId, specialtyId: id }: FlowPlace) =>
  ({ id, ...ofCompany(companyId), ...(projectId > 0 && { project_id: projectId }) })

interface FlowAnswer {
  nodes?: EntryFlowNode[] | null
  warnings?: string[] | null
  legal_locked?: unknown
  legal_source?: string
  legal_person?: { name?: string } | null
}

export async function readFlow(place: FlowPlace): Promise<EntryApprovalFlow> {
  const answer = recordOf(await api.laborSpecialtyApprovalFlow<FlowAnswer>(questionOf(place)))
  return {
    nodes: answer.nodes ?? [],
    warnings: answer.warnings ?? [],
    isLegalLocked: Boolean(Number(answer.legal_locked)),
    legalSource: answer.legal_source ?? '',
    legalName: answer.legal_person?.name ?? '',
  }
}

/** Gives what the server says of the saved flow. */
export async function saveFlow(place: FlowPlace, nodes: readonly EntryFlowNode[]) {
  // Only these six fields are sent, each with a value even when the node lacks it; `approver_name`
  // stays behind, as it only serves the display.
  const answer = settingsOf(await api.laborSpecialtyApprovalFlowSave<FlowAnswer>({
    ...questionOf(place),
    nodes: nodes.map(({ key, name, sign_placeholder, approver_mode, team_role, approver_person_id }) => ({
      key: key ?? '',
      name: name ?? '',
      sign_placeholder: sign_placeholder ?? '',
      approver_mode: approver_mode || 'specified',
      team_role: team_role ?? '',
      approver_person_id: Number(approver_person_id) || 0,
    })),
  }))
  // Without nodes in the answer, a copy of what was sent stands in, so the names of the approvers
  // aren't lost.
  return { nodes: answer.nodes ?? [...nodes], warnings: answer.warnings ?? [] }
}

export const isSuperior = ({ approver_mode, key }: EntryFlowNode) => approver_mode === 'auto_superior' || key === 'superior'
/**
 * Any one of the three signs is enough, so a node that was given a person and has only the
 * signature 法人签名 still counts.
 */
const isLegal = ({ approver_mode, key, sign_placeholder }: EntryFlowNode) =>
  key === 'legal' || approver_mode === 'auto_legal' || sign_placeholder === '法人签名'

export const isRenamable = (node: EntryFlowNode) => !isSuperior(node) && !node.sign_placeholder

const hasPerson = ({ approver_person_id }: EntryFlowNode) => Number(approver_person_id) > 0

/**
 * A node without a mode can be picked only when its key is "legal".
 */
export const isPickable = (node: EntryFlowNode, isLegalLocked: boolean) => node.approver_mode !== 'auto_team_role'
  && !(isLegalLocked && isLegal(node))
  && (node.approver_mode === 'specified' || node.approver_mode === 'auto_legal' || node.key === 'legal')

export const lacksApprover = (node: EntryFlowNode, isLegalLocked: boolean) =>
  !(isLegalLocked && isLegal(node)) && !hasPerson(node) && !isSuperior(node) && node.approver_mode !== 'auto_team_role'

const sourceName = (source: string) => (source === 'project' ? '项目法人' : '公司默认法人')
export const lockNote = ({ legalSource }: EntryApprovalFlow) =>
  `公司已设置企业法人，法人节点按「${sourceName(legalSource)}」自动确定，不可自行修改。`

export function nodeApproverText(node: EntryFlowNode, { isLegalLocked, legalSource, legalName }: EntryApprovalFlow) {
  if (node.approver_mode === 'auto_superior') return '二维码生成人（自动）'
  if (node.approver_mode === 'auto_team_role') return `${node.team_role || node.name}（按施工队组织架构自动解析）`
  // This comes before the stored name, so that a locked node shows the company's legal person even
  // if somebody was picked for it earlier.
  if (isLegalLocked && isLegal(node)) return legalName ? `${legalName}（${sourceName(legalSource)}，自动）` : '公司已设置法人（自动解析）'
  if (node.approver_name) return node.approver_name
  return hasPerson(node) ? `已指定（ID ${node.approver_person_id}）` : '未指定'
}

/** The first who lacks an approver. */
export const nodeToFill = ({ nodes, isLegalLocked }: EntryApprovalFlow) =>
  isLegalLocked ? undefined : nodes.find(node => isPickable(node, false) && !hasPerson(node))

export function findGeneralManager(tree: readonly OrgNode[]): OrgNode | undefined {
  for (const node of tree) {
    // Goes depth first and matches part of the position, so 常务副总经理 counts too. A person without a
    // position gives undefined, and the search goes on with the next node.
    const found = isPerson(node) ? node.position?.includes('总经理') && node : findGeneralManager(node.children ?? [])
    if (found) return found
  }
  return undefined
}

/** Nobody, when there is no `person`. */
export function assign(node: EntryFlowNode, person?: OrgNode) {
  // The mode is worked out before anything is written, so a node that is legal only by its mode
  // remains so. Without a person the id becomes 0, which hasPerson takes as nobody.
  Object.assign(node, {
    approver_mode: isLegal(node) ? 'auto_legal' : 'specified',
    approver_person_id: person ? personId(person) : 0,
    approver_name: person?.name ?? '',
  })
}

/** The first place is fixed. */
export function moveNode(nodes: EntryFlowNode[], index: number, by: -1 | 1) {
  const other = index + by
  // Both places must be at least 1: moving 1 up or 0 down would touch the first node. With three
  // nodes, moving 2 down gives 3 and stops here too.
  if (Math.min(index, other) < 1 || other >= nodes.length) return
  ;[nodes[index], nodes[other]] = [nodes[other]!, nodes[index]!]
}

export const newNode = (nodes: readonly EntryFlowNode[]): EntryFlowNode => ({
  name: `审批节点${nodes.length + 1}`, approver_mode: 'specified',
})
