import { reactive, shallowRef } from 'vue'
import {
  ancestorsOf, appendOf, arrangeTree, CHECKED, growNodes, HALF, isSameTree, labelOf, RECORD, UNCHECKED,
  type Growth, type Mark, type TreeKey, type TreeNode,
} from './treeNode'
import { fieldNames, type TreeProps } from './treeProps'

interface CoreRules<NoKeys> {
  /**
   * Nodes that can't be marked keep their mark, count in that of their parent and let a tick pass to those below them.
   * Otherwise they stand outside: a tick ends at them, and their parent is marked by its other children.
   */
  lockedTakePart: boolean
  /** What a list of keys is when it has none. */
  noKeys: () => NoKeys
  /** Whether a node counts as folded or unfolded at all. */
  canFold: (node: TreeNode) => boolean
}

/** The nodes of a tree control, their marks, and what pages ask about them. */
export function createTreeCore<Item extends object, NoKeys>(
  props: TreeProps<Item, boolean>, { lockedTakePart, noKeys, canFold }: CoreRules<NoKeys>,
) {
  type Node = TreeNode<Item>

  /** Its nodes are plain records: whoever changes them triggers the tree. */
  const tree = shallowRef(arrangeTree<Item>([]))

  /** Grows the tree anew and gives its new nodes: none for a list of the same records, which templates write out often. */
  function grow(growth: Growth<Item>) {
    const grown = arrangeTree(growNodes(props.data ?? [], growth), growth.sorts)
    const isSame = isSameTree(grown, tree.value)
    // Another record in any case, so that every row is drawn again.
    tree.value = isSame ? { ...tree.value } : grown
    return isSame ? [] : grown.list
  }

  /** What a row shows. As rows read it while they are drawn, they follow the page's records. */
  function textsFor(node: Node) {
    const record = reactive(node[RECORD])
    const names = fieldNames(props)
    return { label: labelOf(record, names), append: appendOf(record, names) }
  }

  /** For nodes that a page gets: until then only the rows have followed its records. */
  function upToDate(nodes: Node[]) {
    const names = fieldNames(props)
    for (const node of nodes) {
      const { [RECORD]: record, originItem } = node
      node.label = labelOf(record, names)
      node.append = appendOf(record, names)
      if (originItem !== record) {
        for (const name in record) if (name !== names.children) originItem[name] = record[name]
      }
    }
    return nodes
  }

  const canMark = (node: Node) => !node.disabled || Boolean(props.checkedDisabled)

  function markBelow(node: Node, mark: Mark, canReach: typeof canMark) {
    for (const child of node.children) {
      const isReached = canReach(child)
      if (isReached) child.checkedStatus = mark
      if (isReached || lockedTakePart) markBelow(child, mark, canReach)
    }
  }

  /** Marks a parent by its children. */
  function settle(parent: Node) {
    if (lockedTakePart && !canMark(parent)) return
    const children = lockedTakePart ? parent.children : parent.children.filter(canMark)
    const areAll = (mark: Mark) => children.every(child => child.checkedStatus === mark)
    parent.checkedStatus = areAll(UNCHECKED) ? UNCHECKED : areAll(CHECKED) ? CHECKED : HALF
  }

  /** Marks nodes and, unless each stands for itself, what lies below and above them. */
  function markNodes(nodes: Node[], mark: Mark, canReach = canMark) {
    for (const node of nodes) {
      node.checkedStatus = mark
      if (!props.checkStrictly) markBelow(node, mark, canReach)
    }
    if (props.checkStrictly) return
    const above = new Set(nodes.flatMap(node => ancestorsOf(tree.value, node)))
    for (const node of nodes) above.delete(node)
    for (const parent of [...above].sort((one, other) => other.level - one.level)) settle(parent)
  }

  /** Marks one node alone, and the way to it half; or none. */
  function chooseNode(node: Node | null) {
    for (const other of tree.value.list) other.checkedStatus = UNCHECKED
    if (!node) return
    node.checkedStatus = CHECKED
    for (const above of ancestorsOf(tree.value, node)) {
      if (!lockedTakePart || canMark(above)) above.checkedStatus = HALF
    }
  }

  const marked = (mark: Mark) => () => tree.value.list.filter(
    node => node.checkedStatus === mark && (!node.disabled || props.packDisabledkey),
  )
  const folded = (expand: boolean) => () => tree.value.list.filter(node => node.expand === expand && canFold(node))
  const keysOf = (select: () => Node[]) => (): TreeKey[] | NoKeys => {
    const nodes = select()
    return nodes.length ? nodes.map(node => node.key) : noKeys()
  }

  const queries = {
    getCheckedNodes: () => upToDate(marked(CHECKED)()),
    getHalfCheckedNodes: () => upToDate(marked(HALF)()),
    getUncheckedNodes: () => upToDate(marked(UNCHECKED)()),
    getExpandedNodes: () => upToDate(folded(true)()),
    getUnexpandedNodes: () => upToDate(folded(false)()),
    getCheckedKeys: keysOf(marked(CHECKED)),
    getHalfCheckedKeys: keysOf(marked(HALF)),
    getUncheckedKeys: keysOf(marked(UNCHECKED)),
    getExpandedKeys: keysOf(folded(true)),
    getUnexpandedKeys: keysOf(folded(false)),
  }

  return { tree, grow, textsFor, upToDate, canMark, markNodes, chooseNode, settle, queries }
}
