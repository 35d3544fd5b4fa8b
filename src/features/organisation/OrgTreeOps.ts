import { givenNumber } from '@/common/answers'
import { deepClone } from '@/common/format'
import { findNode, regrow, walk, type Place } from '@/common/tree'
import { OrgNodeType, type OrgNode } from './orgNode'

// In every list people stand before departments and posts. Ids are compared exactly: a number isn't its digits as text.

type Key = OrgNode['id'] | null | undefined

const isPerson = (node: OrgNode) => node.isUser === 1

export const isOrgNode = (node: OrgNode | null | undefined) => !node || !isPerson(node)

function findPlace(tree: OrgNode[], id: Key): Place<OrgNode> | undefined {
  for (const place of walk(tree)) if (place.node.id === id) return place
}

export const findNodeById = (tree: OrgNode[], id: Key) => findPlace(tree, id)?.node ?? null

export const findUserNodeByOriginId = (tree: OrgNode[], originId: unknown) => findNode(
  tree,
  node => isPerson(node) && node.originId === originId,
  ({ send_list, children }) => [...send_list ?? [], ...children ?? []],
)

/** Gives every node the id that the server's operations take. */
export function addTreeOriginId(tree: OrgNode[]) {
  for (const { node } of walk(tree)) node.originId = givenNumber(isPerson(node) ? node.org_self_person_id : node.id)
  return tree
}

/** Only people can be picked. */
export function setTreeDisabledByUser(tree: OrgNode[]) {
  for (const { node } of walk(tree)) node.disabled = Number(node.isUser) !== 1
  return tree
}

/** Lets whoever holds a department or post stand in it as a person. Once for each tree, or they stand there twice. */
export function expandPositionHolders(tree: OrgNode[]) {
  const types: number[] = Object.values(OrgNodeType)
  for (const { node } of walk(tree)) {
    if (!types.includes(Number(node.node_type)) || !node.holder_id || !node.holder_name) continue
    const holder: OrgNode = {
      id: `${node.id}-holder`,
      originId: Number(node.holder_id),
      pid: node.id,
      name: node.holder_name,
      position: node.holder_position || node.name,
      mobile: node.holder_mobile || '',
      isUser: 1,
      isLeader: 0,
      isAdmin: 0,
      isMe: node.holder_is_me || 0,
    }
    node.children = [holder, ...node.children ?? []]
  }
  return tree
}

/** A new tree of departments and posts alone. */
export const filterTreeExcludeUser = (tree: OrgNode[]) =>
  regrow(tree, (node, children) => (isPerson(node) ? undefined : { ...node, ...(children && { children }) }))

/** A node of any tree of people. */
export interface NamedNode<Node> {
  name: string
  holder_name?: string
  children?: Node[]
}

/**
 * A new tree of what has the text in its name or in that of whoever holds it, on the way from the top; a match without
 * others below keeps all it has.
 */
export function searchTreeByName<Node extends NamedNode<Node>>(tree: Node[], text?: string) {
  const wanted = text?.trim().toLowerCase()
  if (!wanted) return deepClone(tree)
  return regrow(tree, (node, found) => {
    if (found?.length) return { ...node, children: found }
    return [node.name, node.holder_name].some(name => name?.toLowerCase().includes(wanted)) ? { ...node } : undefined
  })
}

export function canMoveNodeUp(tree: OrgNode[], id: Key) {
  const place = findPlace(tree, id)
  const above = place?.siblings[place.index - 1]
  return Boolean(above) && (isPerson(place!.node) || !isPerson(above!))
}

export function canMoveNodeDown(tree: OrgNode[], id: Key) {
  const place = findPlace(tree, id)
  const below = place?.siblings[place.index + 1]
  return Boolean(below) && (isPerson(below!) || !isPerson(place!.node))
}

export const canUpgrade = (tree: OrgNode[], id: Key) => !tree.some(node => node.id === id)

export const canDemote = (tree: OrgNode[], id: Key) => (findPlace(tree, id)?.index ?? 0) > 0

/** The only root can't be deleted. */
export const canDeleteNode = (tree: OrgNode[], id: Key) => tree.length !== 1 || tree[0]!.id !== id

// The rest changes the tree itself, and answers whether there was something to change.

const remove = ({ siblings, index }: Place<OrgNode>) => siblings.splice(index, 1)

function swap(place: Place<OrgNode> | undefined, step: 1 | -1) {
  const other = place?.siblings[place.index + step]
  if (!place || !other) return false
  place.siblings.splice(place.index, 1, other)
  place.siblings.splice(place.index + step, 1, place.node)
  return true
}

export const moveNodeUp = (tree: OrgNode[], id: Key) => swap(findPlace(tree, id), -1)
export const moveNodeDown = (tree: OrgNode[], id: Key) => swap(findPlace(tree, id), 1)

/** To stand right after its former parent. */
export function moveNodeUpgrade(tree: OrgNode[], id: Key) {
  const place = findPlace(tree, id)
  if (!place?.parent) return false
  place.parent.siblings.splice(place.parent.index + 1, 0, ...remove(place))
  return true
}

/** To stand last below its elder sibling. */
export function moveNodeDemote(tree: OrgNode[], id: Key) {
  const place = findPlace(tree, id)
  const elder = place?.siblings[place.index - 1]
  if (!place || !elder) return false
  elder.children = [...elder.children ?? [], ...remove(place)]
  return true
}

export function createChildNode(tree: OrgNode[], parentId: Key, name: string, isDivision: unknown = 0) {
  const parent = findNodeById(tree, parentId)
  if (!parent) return false
  const child: OrgNode = {
    id: Date.now(),
    pid: parent.id,
    name,
    template_id: parent.template_id,
    sort: 0,
    is_enable: 1,
    is_division: isDivision ? 1 : 0,
    children: [],
  }
  parent.children = [...parent.children ?? [], child]
  return true
}

export function renameNode(tree: OrgNode[], id: Key, name: string, isDivision: unknown = 0) {
  const node = findNodeById(tree, id)
  if (node) Object.assign(node, { name, is_division: isDivision ? 1 : 0 })
  return Boolean(node)
}

export function deleteNode(tree: OrgNode[], id: Key) {
  const place = findPlace(tree, id)
  if (place) remove(place)
  return Boolean(place)
}

export function resetTreeSort(tree: OrgNode[]) {
  for (const { node, index } of walk(tree)) node.sort = index + 1
}
