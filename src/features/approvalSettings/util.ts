import type { Id } from '@/common/answers'
import { walk } from '@/common/tree'
import type { OrgNode } from '@/features/organisation/orgNode'
import { addTreeOriginId as addOriginIds, findNodeById } from '@/features/organisation/OrgTreeOps'
import { readCopies } from './staffList'
import { TryTemplateArea, type TryFlowTemplateNode, type TryStaffList } from './template'

export { findNodeById as findSingleNodeById, findNodeById as getNodeById }

/** Some trees arrive within further lists. */
export function unwrapTreeData<Node>(data: unknown) {
  let list: unknown[] = Array.isArray(data) ? data : []
  while (Array.isArray(list[0])) list = list.flat().filter(Boolean)
  return list as Node[]
}

/** A tree that may arrive within further lists, made like those of the organisation pages. */
export const addTreeOriginId = (data: unknown) => addOriginIds(unwrapTreeData<OrgNode>(data))

const nodesOf = (tree: OrgNode[]) => Array.from(walk(tree), ({ node }) => node)

/** Whoever stands at several places of the tree can be among them several times. */
export const findNodesByIdList = (tree: OrgNode[], ids: readonly OrgNode['id'][]) => nodesOf(tree).filter(({ id }) => ids.includes(id))

/** All places at which they stand. */
export function getNodeIdsByOriginIdList(tree: OrgNode[], originIds: readonly Id[]) {
  const wanted = new Set(originIds.map(String))
  return nodesOf(tree).filter(({ originId }) => wanted.has(String(originId))).map(({ id }) => id)
}

/** What stands in a column of the editor: a node, or those who get copies at the node `p_data`. */
export interface TemplateEntry extends TryFlowTemplateNode {
  u_list?: TryStaffList['u_list']
  p_data?: TemplateEntry
}

/** Each branch as a column from its head to its end, with a node's copies right after it. */
export const treeToTwoDimensional = (roots: TryFlowTemplateNode[]) => roots.map(root => entriesFrom(root))

function entriesFrom(given: TryFlowTemplateNode, flowAbove?: number): TemplateEntry[] {
  const node = { ...given, area: Number(given.area), try_flowid: given.try_flowid || flowAbove }
  const { try_flowid, is_close = 0, send_list, children } = node
  const copies = send_list?.id ? [{ ...readCopies(send_list), area: TryTemplateArea.copies, try_flowid, is_close, p_data: node }] : []
  return [node, ...copies, ...(children ?? []).flatMap(child => entriesFrom(child, try_flowid))]
}
