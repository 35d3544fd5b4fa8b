import { shallowRef } from 'vue'
import { ancestorsOf, arrangeTree, CHECKED, HALF, UNCHECKED, type Mark, type TreeKey, type TreeNode } from './treeNode'
import type { TreeProps } from './treeProps'

export interface CoreRules<NoKeys> {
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
    getCheckedNodes: marked(CHECKED),
    getHalfCheckedNodes: marked(HALF),
    getUncheckedNodes: marked(UNCHECKED),
    getExpandedNodes: folded(true),
    getUnexpandedNodes: folded(false),
    getCheckedKeys: keysOf(marked(CHECKED)),
    getHalfCheckedKeys: keysOf(marked(HALF)),
    getUncheckedKeys: keysOf(marked(UNCHECKED)),
    getExpandedKeys: keysOf(folded(true)),
    getUnexpandedKeys: keysOf(folded(false)),
  }

  return { tree, canMark, markNodes, chooseNode, settle, queries }
}
