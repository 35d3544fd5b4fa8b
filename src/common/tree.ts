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

const field = (node: object, name: string) => (node as Record<string, unknown>)[name]

/** Each id's node once, even when somebody stands in two departments. */
function findNodesByIds<T extends object>(tree: T[], ids: readonly unknown[], names: FieldNames = {}) {
  const { idKey = 'id', childrenKey = 'children' } = names
  const found = new Map<unknown, T>()
  const visit = (nodes: T[]) => {
    for (const node of nodes) {
      const id = field(node, idKey)
      if (ids.includes(id) && !found.has(id)) found.set(id, node)
      visit((field(node, childrenKey) ?? []) as T[])
    }
  }
  visit(tree)
  return [...found.values()]
}

/** A node goes with everything below it. */
function removeNodesByIds<T extends object>(tree: T[] | undefined, ids: readonly unknown[], names: FieldNames = {}): T[] {
  const { idKey = 'id', childrenKey = 'children' } = names
  if (!Array.isArray(tree)) return []
  return tree.filter(node => !ids.includes(field(node, idKey))).map(node => {
    const children = field(node, childrenKey) as T[] | undefined
    return children ? { ...node, [childrenKey]: removeNodesByIds(children, ids, names) } : { ...node }
  })
}

/** Marks the leaders and drops departments that lead to nobody. */
function removeNodesByCondition<T extends PickNode<T>>(tree: T[] | undefined): T[] {
  if (!Array.isArray(tree)) return []
  return tree.flatMap(({ children, ...node }) => {
    const people = removeNodesByCondition(children)
    if (node.type && !people.length) return []
    const leader = node.is_department_leader === 1 && { name: `${node.name}（负责人）`, isLeader: true }
    return [{ ...node, ...leader, ...(people.length && { children: people }) } as T]
  })
}

/** Only people can be picked. Changes the tree itself. */
function addDisabledToTree<T extends PickNode<T>>(tree: T[]): T[] {
  for (const node of tree) {
    node.disabled = Boolean(node.type)
    addDisabledToTree(node.children ?? [])
  }
  return tree
}

export const tree = { findNodesByIds, removeNodesByIds, removeNodesByCondition, addDisabledToTree }
