import { recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import type { ownPost } from '@/features/account/userRecord'
import { approverTitle, type FlowRow } from './flowRow'

/** What a request is, as the approval flows number it. */
export const ApprovalFlowType = {
  leave: 1,
  overtime: 2,
  signIn: 3,
  leaveCancellation: 4,
  notice: 6,
  resignation: 7,
  expense: 9,
} as const
export type ApprovalFlowType = (typeof ApprovalFlowType)[keyof typeof ApprovalFlowType]

export const TryNodeMark = { applicant: 1, approver: 2, hidden: 3, copies: 4 } as const

export interface FlowPerson {
  id: Id
  name: string
  position?: string
}

/** A node that a request will pass. Whatever more the server has put into it goes back with the request. */
export interface TryFlowNode {
  mark: number
  id?: Id
  /** Goes before the `id`. */
  try_nodeid?: Id
  try_flowid?: Id
  share_name?: string
  /** The applicant alone, or all who are chosen. */
  u_list?: FlowPerson | FlowPerson[] | null
  is_required?: number
  /** 1: people get a copy here. */
  is_send?: number
  send_list?: FlowPerson[] | null
}

/** Who asks, and where: this and the size of the request decide about its flow. */
export type Applicant = Partial<ReturnType<typeof ownPost>> & {
  /** The days of a leave. */
  day?: number
  /** The amount of an expense. */
  sum_type?: Numeric
}

/** What every request says of its flow. */
export interface ChosenFlow {
  try_flowid: Id
  approval: TryFlowNode[]
}

interface TryFlowPreview {
  try_flowid: Id
  list: TryFlowNode[]
  current_identity_desc: string
}

export async function previewFlow(type: ApprovalFlowType, applicant: Applicant) {
  const answer = await api.orgTryFlowApprover<TryFlowPreview | null>({ type, ...applicant })
  const { try_flowid = '', list, current_identity_desc = '' } = recordOf(answer)
  const nodes = (list ?? []).map(node => ({ ...node, mark: Number(node.mark) }))
  return { tryFlowid: try_flowid, identityDesc: current_identity_desc, list: withCopyRows(nodes) }
}

export const peopleOf = ({ u_list }: TryFlowNode) => [u_list ?? []].flat()

export const isCopies = ({ mark }: TryFlowNode) => mark === TryNodeMark.copies

/** Whoever approves a request gets no copy of it. */
export function exceptApprovers(people: FlowPerson[], nodes: TryFlowNode[]) {
  const approvers = nodes.filter(({ mark }) => mark === TryNodeMark.approver).flatMap(peopleOf)
  return people.filter(({ id }) => !approvers.some(approver => String(approver.id) === String(id)))
}

/** A node as the sender of the request sees it. */
export function rowOfNode(node: TryFlowNode, now: string): FlowRow {
  const people = peopleOf(node)
  if (node.mark === TryNodeMark.applicant) return { title: '申请人', people, time: now }
  const [kind, does] = isCopies(node) ? ['抄送人', '抄送'] : ['审批人', '审批']
  return {
    title: isCopies(node) ? kind : approverTitle(node),
    people,
    choice: {
      text: people.length ? `${people.length}人${does}` : `请选择${kind}`,
      isEmpty: !people.length,
      isRequired: Number(node.is_required) === 1,
      // A single approver is only replaced.
      canRemove: isCopies(node) || people.length > 1,
    },
  }
}

/** Each node that sends copies is followed by a row in which the applicant chooses who gets them. */
export const withCopyRows = (nodes: TryFlowNode[]): TryFlowNode[] => nodes.flatMap(node => {
  if (Number(node.is_send) !== 1) return node
  const { send_list, try_flowid, try_nodeid, id, is_required } = node
  return [node, { mark: TryNodeMark.copies, u_list: send_list, try_flowid, try_nodeid: try_nodeid || id, is_required }]
})

/** The nodes as they are sent: with the people of their copy-to rows, and without these. */
export const foldFlow = (rows: TryFlowNode[]) => rows.flatMap((node, index) => {
  if (isCopies(node)) return []
  const next = rows[index + 1]
  return next && isCopies(next) ? { ...node, send_list: peopleOf(next) } : node
})

/** What the applicant still has to choose before the nodes can be sent. */
export function missingChoice(nodes: TryFlowNode[]) {
  const node = nodes.find(node => node.mark === TryNodeMark.approver && peopleOf(node).length !== 1)
  return node && (peopleOf(node).length ? '审批人只能选择一个' : '请选择审批人')
}
