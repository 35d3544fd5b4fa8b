import { ancestorsOf, siblingsOf, type Tree, type TreeNode } from './treeNode'

/** The nodes whose ancestors are all unfolded. */
export function shownNodes<Item extends object>(tree: Tree<Item>) {
  const shown: TreeNode<Item>[] = []
  const enter = (nodes: TreeNode<Item>[]) => {
    for (const node of nodes) {
      shown.push(node)
      if (node.expand) enter(node.children)
    }
  }
  enter(tree.roots)
  return shown
}

/** Unfolds nodes and the way to them. */
export function unfoldTo<Item extends object>(tree: Tree<Item>, nodes: TreeNode<Item>[]) {
  for (const node of nodes) {
    const waitsForChildren = node.showArrow && !node.children.length
    node.expand = !waitsForChildren
    for (const above of ancestorsOf(tree, node)) above.expand = true
  }
}

export function setBranchExpanded(node: TreeNode, flag: boolean) {
  node.expand = flag && node.children.length > 0
  for (const child of node.children) setBranchExpanded(child, flag)
}

interface BranchLine {
  /** The level whose column it stands in. */
  level: number
  /** It leads to this very row, and ends there after the last sibling. */
  isOwn: boolean
  isLast: boolean
}

/** The lines beside a row: its own, and those of ancestors whose siblings still follow further down. */
export function branchLines<Item extends object>(tree: Tree<Item>, node: TreeNode<Item>): BranchLine[] {
  return [node, ...ancestorsOf(tree, node)]
    .filter(({ level }) => level > 0)
    .map(one => ({ level: one.level, isOwn: one === node, isLast: siblingsOf(tree, one).at(-1) === one }))
    .filter(line => line.isOwn || !line.isLast)
}
