import type { OrgNode } from './orgNode'
import { isOrgNode } from './OrgTreeOps'

/** Somebody who can be dismissed together with others. */
export interface Member {
  personId: number
  name: string
  position?: string
  /** Where they stand, below a department that is to be deleted. */
  nodeName?: string
}

const memberOf = ({ org_self_person_id, name, position }: OrgNode, nodeName?: string): Member =>
  ({ personId: Number(org_self_person_id), name, position, nodeName })

const holderOf = ({ holder_id, holder_name, holder_position, name }: OrgNode, nodeName?: string): Member[] =>
  holder_id ? [{ personId: Number(holder_id), name: holder_name || name, position: holder_position, nodeName }] : []

/** Everybody once, where they appear first. */
function unique(members: Member[]) {
  const seen = new Set<number>()
  return members.filter(({ personId }) => !seen.has(personId) && seen.add(personId))
}

const people = ({ children = [] }: OrgNode) => children.filter(child => !isOrgNode(child))

/** The departments and posts right below a node. */
export const directNodes = ({ children = [] }: OrgNode) => children.filter(isOrgNode)

/** Who stands right below a node, led by who holds it. */
export function directMembers(node: OrgNode) {
  const members = people(node).map(person => memberOf(person))
  const holder = holderOf(node).filter(({ personId }) => !members.some(member => member.personId === personId))
  return [...holder, ...members]
}

/** Who stands anywhere in the given departments. */
export function membersWithin(nodes: OrgNode[]): Member[] {
  const within = (node: OrgNode): Member[] => [
    ...holderOf(node, node.name),
    ...(node.children ?? []).flatMap(child => (isOrgNode(child) ? within(child) : [memberOf(child, node.name)])),
  ]
  return unique(nodes.flatMap(within))
}
