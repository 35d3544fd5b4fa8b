import type { Id, Numeric } from '@/common/answers'
import { tree, type PickNode } from '@/common/tree'
import type { FlowRow } from './flowRow'
import { requestStatus } from './requestStatus'

export const FirstGenNodeType = { applicant: 1, approver: 2, copies: 3 } as const

/** Somebody in the tree from which the people of a step are chosen, or a department above them. */
export interface Candidate extends PickNode<Candidate> {
  uid?: Id
  id?: Id
  position?: string
  department_id?: Id
}

/** A step of a flow from before the company could set up its own. Without an `input_name` it isn't sent. */
export interface FirstGenFlowNode {
  type?: Numeric
  title: string
  name?: string
  position?: string
  time?: string
  users?: Candidate[] | null
  approval?: Candidate[]
  is_required?: unknown
  input_name?: string
}

/** What has become of a step, or one that the viewer fills for the next. */
export interface FirstGenTrailItem extends FirstGenFlowNode {
  user_job_name?: string
  status?: Numeric
  status_name?: string
  approval_time?: string
  signature_img?: string
  opinion?: string
}

const isOf = (type: number, node: FirstGenFlowNode) => Number(node.type) === type
export const isCopies = (node: FirstGenFlowNode) => isOf(FirstGenNodeType.copies, node)

/** The people who can be chosen for a step, below their departments. Nobody gets a copy of what they approve. */
export function prepareCandidates(node: FirstGenFlowNode, nodes: readonly FirstGenFlowNode[]) {
  const approvers = nodes.filter(other => isOf(FirstGenNodeType.approver, other)).flatMap(({ users }) => users ?? [])
  const allowed = isCopies(node) ? tree.removeNodesByIds(node.approval, approvers.map(({ uid }) => uid), { idKey: 'uid' }) : node.approval
  return tree.addDisabledToTree(tree.removeNodesByCondition(allowed))
}

/** Whether somebody could come next, and nobody is chosen. */
export const lacksApprover = (nodes: readonly FirstGenFlowNode[]) => nodes.some(node =>
  node.input_name === 'approval_user' && !node.users?.length && prepareCandidates(node, nodes).length)

/** The chosen people as requests send them, under the names that their steps give. */
export const peopleFields = (nodes: readonly FirstGenFlowNode[] | null | undefined) => Object.fromEntries((nodes ?? [])
  .filter(({ input_name }) => input_name)
  .map(({ input_name, users }) => [input_name, (users ?? []).map(({ id, department_id }) => ({ id, department_id }))]))

export const withUsers = <Node extends FirstGenFlowNode>(nodes: readonly Node[], node: Node, users: Candidate[]) =>
  nodes.map(other => (other === node ? { ...other, users } : other))

/** The steps as they stand now, with the people who were chosen before they were loaded again. */
export const withChoices = (steps?: FirstGenTrailItem[], known?: readonly FirstGenTrailItem[]) => steps?.map((step, index) => {
  const before = known?.[index]
  return step.input_name && before?.input_name === step.input_name ? { ...step, users: before.users } : step
})

/** A step whose people are chosen here. */
export function rowOfChoice({ title, users, is_required }: FirstGenFlowNode, tally = (count: number) => `已选${count}个${title}`): FlowRow {
  const people = users ?? []
  return {
    title,
    people,
    choice: {
      text: people.length ? tally(people.length) : `请选择${title}`,
      isEmpty: !people.length,
      isRequired: Boolean(Number(is_required)),
      canRemove: false,
    },
  }
}

export const rowOfNode = (node: FirstGenFlowNode): FlowRow => (isOf(FirstGenNodeType.applicant, node)
  ? { title: node.title, people: [node], time: node.time }
  : rowOfChoice(node))

export function rowOfTrail(item: FirstGenTrailItem): FlowRow {
  if (item.input_name) return rowOfChoice({ ...item, is_required: 0 })
  const { title, name, user_job_name, status, status_name, approval_time, signature_img, opinion } = item
  return {
    title,
    people: [{ name, position: user_job_name }],
    time: approval_time,
    status: status_name ? { text: status_name, color: requestStatus(status).color } : undefined,
    signature: signature_img || undefined,
    remark: opinion && `${Number(status) === 2 ? '拒绝原因' : '审批意见'}：${opinion}`,
  }
}
