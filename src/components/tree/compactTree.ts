/*
 * Builds the state and operations of a tree whose marks and unfolding are set from the default
 * props on each build that yields nodes. Growing, marking and queries come from the shared core,
 * while this code decides what a tap does and what is reported. Nodes are changed in place, so
 * triggerRef has to follow to announce it. Marks must be set before unfolding, because
 * expandChecked starts from the checked nodes.
 */
import { triggerRef } from 'vue'
import { isGiven } from '@/common/answers'
import { createTreeCore } from './treeCore'
import {
  ancestorsOf, CHECKED, isLocked, readField, UNCHECKED, type Growth, type TreeKey, type TreeNode,
} from './treeNode'
import { fieldNames, type CompactProps, type TreeReport } from './treeProps'

type Keys = TreeKey | readonly TreeKey[] | null | undefined

const listOf = (keys: Keys) => [keys].flat().filter(isGiven).map(String)

/** A tree that starts again from its defaults whenever they or its data change. Keys are compared as texts. */
export function createCompactTree<Item extends object>(props: CompactProps<Item, boolean>, report: TreeReport<Item>) {
  const { tree, grow, textsFor, upToDate, canMark, markNodes, chooseNode, settle, queries } = createTreeCore(props, {
    lockedTakePart: false,
    noKeys: (): TreeKey[] => [],
    canFold: node => node.showArrow,
  })

  function setCheckedKeys(keys: Keys, flag = true) {
    const given = listOf(keys)
    if (props.showCheckbox) {
      const nodes = given.flatMap(key => tree.value.byKey.get(key) ?? [])
      markNodes(nodes.filter(canMark), flag ? CHECKED : UNCHECKED)
      // Runs once all marks are set, and in reverse, so that a parent listed before its children
      // is reached after them.
      if (!props.checkStrictly) tree.value.list.filter(node => node.children.length).reverse().forEach(settle)
    } else if (flag && given.length) {
      // One node at most can be chosen, so only the first key counts; an unknown one leaves the
      // choice as it is.
      const node = tree.value.byKey.get(given[0]!)
      if (node) chooseNode(node)
    } else {
      chooseNode(null)
    }
    triggerRef(tree)
  }

  function markDefaults() {
    // A default key without a node would leave the former choice standing, so it is cleared first.
    chooseNode(null)
    setCheckedKeys(props.defaultCheckedKeys)
  }

  function unfoldDefaults() {
    const named = new Set(listOf(props.defaultExpandedKeys))
    const checked = props.expandChecked ? queries.getCheckedNodes() : []
    const onTheWay = new Set(checked.flatMap(node => ancestorsOf(tree.value, node)))
    // Each node is assigned, so one that matches no default is folded, and one without an arrow
    // stays folded even with defaultExpandAll.
    for (const node of tree.value.list) {
      node.expand = node.showArrow && (props.defaultExpandAll || named.has(String(node.key)) || onTheWay.has(node))
    }
    triggerRef(tree)
  }

  function growth(): Growth<Item> {
    const names = fieldNames(props)
    return {
      names,
      isLeaf: item => readField(item, names.leaf) === true,
      isDisabled: item => isLocked(item, names),
    }
  }

  function build() {
    if (!grow(growth()).length) return
    markDefaults()
    unfoldDefaults()
  }

  function toggle(node: TreeNode<Item>) {
    if (!node.showArrow) return
    node.expand = !node.expand
    triggerRef(tree)
    upToDate([node])
    report.expand(node.expand, node)
  }

  function tap(node: TreeNode<Item>) {
    // Stands before canMark, so a parent that can't be marked still folds and unfolds.
    if (!props.showCheckbox && props.onlyRadioLeaf && !node.isLeaf) return toggle(node)
    if (!canMark(node)) return
    const isChecked = node.checkedStatus === CHECKED
    const clears = !props.showCheckbox && props.clearable && isChecked
    if (props.showCheckbox) markNodes([node], isChecked ? UNCHECKED : CHECKED)
    else chooseNode(clears ? null : node)
    triggerRef(tree)
    upToDate([node])
    report.change(props.showCheckbox ? queries.getCheckedKeys() : clears ? '' : node.key, node)
  }

  function setExpandedKeys(keys: Keys, flag = true) {
    const named = new Set(listOf(keys))
    for (const node of tree.value.list) {
      // Nodes that aren't named keep their state. The bare text 'all' takes every node with an
      // arrow, whereas ['all'] is looked up as an ordinary key.
      if (node.showArrow && (keys === 'all' || named.has(String(node.key)))) node.expand = flag
    }
    triggerRef(tree)
  }

  return {
    tree,
    tap,
    toggle,
    textsFor,
    growth,
    build,
    markDefaults,
    unfoldDefaults,
    operations: { ...queries, setCheckedKeys, setExpandedKeys },
  }
}
