import { toRaw } from 'vue'

export type TreeKey = string | number

export const UNCHECKED = 0
/** Some of the nodes below are checked, or the chosen one lies there. */
export const HALF = 1
export const CHECKED = 2
export type Mark = typeof UNCHECKED | typeof HALF | typeof CHECKED

/** Leads from a node to the page's own record. */
export const RECORD = Symbol('record')

export interface TreeNode<Item extends object = object> {
  key: TreeKey
  parentKey: TreeKey | null
  label: string
  /** A short text after the label. */
  append: string | null
  /** Depth, 0 at the top. */
  level: number
  /** The places among the siblings, from the top down to this node. */
  indexs: number[]
  sort: number
  disabled: boolean
  isLeaf: boolean
  showArrow: boolean
  expand: boolean
  loading: boolean
  loaded: boolean
  checkedStatus: Mark
  children: TreeNode<Item>[]
  /** The page's record, or the control's copy of it. */
  originItem: Item
  [RECORD]: Item
}

/** Nodes don't know their parents, so that a page can copy one without copying the whole tree. */
export interface Tree<Item extends object = object> {
  roots: TreeNode<Item>[]
  /** Every node, parents before their children. */
  list: TreeNode<Item>[]
  /** By the text of the key; of two with the same one the later. */
  byKey: Map<string, TreeNode<Item>>
  parents: Map<TreeNode<Item>, TreeNode<Item>>
}

export type FieldNames = Record<'key' | 'label' | 'children' | 'disabled' | 'append' | 'leaf' | 'sort', string>

export interface Growth<Item extends object> {
  names: FieldNames
  /** Siblings stand in the order of their sort field. */
  sorts?: boolean
  isLeaf: (item: Item) => unknown
  isDisabled: (item: Item, isLeaf: boolean, parent?: TreeNode<Item>) => boolean
  expandAll?: boolean
  /** Nodes without children may get some when they are unfolded. */
  growsLater?: boolean
  /** The nodes hold copies of the items. */
  copies?: boolean
}

export const readField = (item: object, name: string) => (item as Record<string, unknown>)[name]

/** A record marked `disabled` is locked, even where the page names another field for it. */
export const isLocked = (item: object, { disabled }: FieldNames) =>
  Boolean(readField(item, disabled) || readField(item, 'disabled'))

export function itemsBelow<Item extends object>(item: Item, { children }: FieldNames): Item[] {
  const below = readField(item, children)
  return Array.isArray(below) ? below : []
}

export const labelOf = (item: object, { label }: FieldNames) => String(readField(item, label) ?? '')

export function appendOf(item: object, { append }: FieldNames) {
  const text = readField(item, append)
  return text ? String(text) : null
}

export function growNodes<Item extends object>(
  items: readonly Item[], growth: Growth<Item>, parent?: TreeNode<Item>,
): TreeNode<Item>[] {
  const { names, expandAll = false, growsLater = false } = growth
  const elder = parent?.children.length ?? 0

  return items.map((given, index) => {
    // A copy of a reactive record would still hold what is the page's.
    const item = growth.copies ? toRaw(given) : given
    const below = itemsBelow(item, names)
    const isLeaf = Boolean(growth.isLeaf(item)) || (!below.length && !growsLater)
    const disabled = growth.isDisabled(item, isLeaf, parent)
    const node: TreeNode<Item> = {
      key: readField(item, names.key) as TreeKey,
      parentKey: parent?.key ?? null,
      label: labelOf(item, names),
      append: appendOf(item, names),
      level: parent ? parent.level + 1 : 0,
      indexs: [...parent?.indexs ?? [], elder + index],
      sort: Number(readField(item, names.sort)) || 0,
      disabled,
      isLeaf,
      showArrow: !isLeaf && (below.length > 0 || !disabled),
      expand: expandAll && below.length > 0,
      loading: false,
      loaded: false,
      checkedStatus: UNCHECKED,
      children: [],
      originItem: item,
      [RECORD]: item,
    }
    node.children = growNodes(below, growth, node)
    if (growth.copies) {
      const copies = node.children.map(child => child.originItem)
      node.originItem = { ...item, ...(copies.length && { [names.children]: copies }) }
    }
    return node
  })
}

export function arrangeTree<Item extends object>(roots: TreeNode<Item>[], sorts = false): Tree<Item> {
  const tree: Tree<Item> = { roots, list: [], byKey: new Map(), parents: new Map() }

  function enter(nodes: TreeNode<Item>[], parent?: TreeNode<Item>) {
    if (sorts) nodes.sort((one, other) => one.sort - other.sort)
    for (const node of nodes) {
      tree.list.push(node)
      tree.byKey.set(String(node.key), node)
      if (parent) tree.parents.set(node, parent)
      enter(node.children, node)
    }
  }
  enter(roots)
  return tree
}

const MADE_OF = [RECORD, 'key', 'level', 'isLeaf', 'disabled', 'sort'] as const

/** Whether two trees have the same nodes, whatever was marked or unfolded in them. */
export const isSameTree = <Item extends object>({ list: one }: Tree<Item>, { list: other }: Tree<Item>) =>
  one.length === other.length && one.every((node, index) => MADE_OF.every(name => node[name] === other[index]![name]))

/** Nearest first. */
export function ancestorsOf<Item extends object>(tree: Tree<Item>, node: TreeNode<Item>) {
  const ancestors: TreeNode<Item>[] = []
  for (let above = tree.parents.get(node); above; above = tree.parents.get(above)) ancestors.push(above)
  return ancestors
}

export const siblingsOf = <Item extends object>(tree: Tree<Item>, node: TreeNode<Item>) =>
  tree.parents.get(node)?.children ?? tree.roots
