/** A node of the tree from which people are picked: departments and posts have a `type`, people don't. */
export interface PickNode<T> {
  name: string
  type?: unknown
  is_department_leader?: unknown
  isLeader?: boolean
  disabled?: boolean
  children?: T[]
}

interface FieldNames {
  idKey?: string
  childrenKey?: string
}

/** Where a node stands: in a list, and below which other place. */
export interface Place<T> {
  node: T
  siblings: T[]
  index: number
  parent?: Place<T>
}

type Below<T> = (node: T) => T[] | null | undefined

const field = (node: object, name: string) => (node as Record<string, unknown>)[name]
const listIn = <T extends object>(name: string): Below<T> => node => field(node, name) as T[] | undefined

/** Every place of a tree, depth first: parents before their children, and these before the next sibling. */
export function* walk<T extends object>(
  tree: T[] | null | undefined, below: Below<T> = listIn('children'), parent?: Place<T>,
): Generator<Place<T>> {
  if (!Array.isArray(tree)) return
  for (let index = 0; index < tree.length; index++) {
    const place = { node: tree[index]!, siblings: tree, index, parent }
    yield place
    yield* walk(below(place.node), below, place)
  }
}

/** The first node that fits, or null. */
export function findNode<T extends object>(
  tree: readonly T[] | null | undefined, fits: (node: T) => boolean, below?: Below<T>,
): T | null {
  for (const { node } of walk(tree as T[] | null | undefined, below)) if (fits(node)) return node
  return null
}

/** A new tree of what `grow` makes of each node and its new children; a node for which it makes nothing is left out. */
export function regrow<T extends object>(
  tree: readonly T[] | null | undefined,
  grow: (node: T, children: T[] | undefined) => T | undefined,
  below: Below<T> = listIn('children'),
): T[] {
  if (!Array.isArray(tree)) return []
  return (tree as readonly T[]).flatMap(node => {
    const children = below(node)
    return grow(node, children ? regrow(children, grow, below) : undefined) ?? []
  })
}

/** Each id's node once, even when somebody stands in two departments. */
function findNodesByIds<T extends object>(tree: T[], ids: readonly unknown[], { idKey = 'id', childrenKey = 'children' }: FieldNames = {}) {
  const found = new Map<unknown, T>()
  for (const { node } of walk(tree, listIn(childrenKey))) {
    const id = field(node, idKey)
    if (ids.includes(id) && !found.has(id)) found.set(id, node)
  }
  return [...found.values()]
}

/** A node goes with everything below it. */
const removeNodesByIds = <T extends object>(
  tree: T[] | undefined, ids: readonly unknown[], { idKey = 'id', childrenKey = 'children' }: FieldNames = {},
) => regrow(tree, (node, children) =>
  ids.includes(field(node, idKey)) ? undefined : { ...node, ...(children && { [childrenKey]: children }) }, listIn(childrenKey))

/** Marks the leaders and drops departments that lead to nobody. */
const removeNodesByCondition = <T extends PickNode<T>>(tree: T[] | undefined) =>
  regrow(tree, (node, people = []) => {
    if (node.type && !people.length) return
    const leader = node.is_department_leader === 1 && { name: `${node.name}（负责人）`, isLeader: true }
    const marked = { ...node, ...leader, children: people }
    if (!people.length) delete (marked as T).children
    return marked
  })

/** Only people can be picked. Changes the tree itself. */
function addDisabledToTree<T extends PickNode<T>>(tree: T[]): T[] {
  for (const { node } of walk(tree)) node.disabled = Boolean(node.type)
  return tree
}

export const tree = { findNodesByIds, removeNodesByIds, removeNodesByCondition, addDisabledToTree }

/** Rows that name their parent, as a tree; whoever stands below nobody in the list is a root. */
export function forest<Row extends object>(rows: readonly Row[], id: keyof Row, pid: keyof Row) {
  type Node = Row & { children: Node[] }
  const nodes = new Map(rows.map(row => [Number(row[id]), { ...row, children: [] } as Node]))
  const roots: Node[] = []
  for (const node of nodes.values()) {
    const parent = Number(node[pid]) === Number(node[id]) ? undefined : nodes.get(Number(node[pid]))
    ;(parent?.children ?? roots).push(node)
  }
  return roots
}
