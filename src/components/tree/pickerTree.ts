/*
 * Carries marks and unfolded nodes over to new data by remembering their keys, since build grows
 * the nodes anew. Two key lists are the shared state: taps, setters and loading update them, and
 * build and loadChildren apply them to what has grown. A tap or setter changes the nodes first and
 * then reads the marked keys back from them, so rememberMarks must come after the marking.
 */
import { triggerRef } from 'vue'
import { log } from '@/kit/log'
import { loadBelow, pickerGrowth } from './pickerGrowth'
import type { PickerRules } from './pickerRules'
import { createTreeCore } from './treeCore'
import { setBranchExpanded, unfoldTo } from './treeFolding'
import { arrangeTree, CHECKED, UNCHECKED, type TreeKey, type TreeNode } from './treeNode'
import type { PickerProps, TreeReport } from './treeProps'

const isKey = (value: unknown): value is TreeKey => typeof value === 'string' || typeof value === 'number'

/** A tree that remembers marks and unfolded nodes when its data changes. */
export function createPickerTree<Item extends object>(
  props: PickerProps<Item, boolean>, rules: PickerRules, report: TreeReport<Item>,
) {
  const { tree, grow, textsFor, upToDate, canMark, markNodes, chooseNode, queries } = createTreeCore(props, {
    lockedTakePart: true,
    noKeys: () => null,
    canFold: () => true,
  })
  let checkedKeys: TreeKey[] = []
  let expandedKeys: TreeKey[] = []

  const growth = () => pickerGrowth(props, rules)

  /** Marks are found by the text of their key, a choice and unfolded nodes by the very key. */
  const nodeMarkedBy = (key: TreeKey) => tree.value.byKey.get(String(key))
  function nodesWith(keys: readonly TreeKey[], nodes = tree.value.list) {
    const wanted = new Set(keys)
    return nodes.filter(node => wanted.has(node.key))
  }

  function applyKeys(keys: readonly TreeKey[], flag: boolean) {
    if (props.showCheckbox) {
      const nodes = keys.flatMap(key => nodeMarkedBy(key) ?? [])
      return markNodes(nodes.filter(canMark), flag ? CHECKED : UNCHECKED)
    }
    const [node] = nodesWith(keys.slice(0, 1))
    // An unknown or locked node leaves the current choice untouched.
    if (!node || !canMark(node)) return
    if (props.onlyRadioLeaf && !node.isLeaf) log.warn(`限制了末节点选中，当前[${node.label}]非末节点`)
    else chooseNode(flag ? node : null)
  }

  /** What is remembered follows from the marks; keys that have no node yet wait for theirs. */
  function rememberMarks(waiting: readonly TreeKey[] = []) {
    const marked = tree.value.list.filter(node => node.checkedStatus === CHECKED).map(node => node.key)
    // With waiting keys 1 and 9, where only 1 has a node, 9 is kept as it is, and 1 stays only if
    // its node is checked.
    checkedKeys = [...waiting.filter(key => !nodeMarkedBy(key)), ...marked]
  }

  function applyRemembered(newNodes: TreeNode<Item>[]) {
    applyKeys(checkedKeys, true)
    if (props.defaultExpandAll) return
    // Only new nodes are looked up here, so a branch that the user has folded elsewhere stays
    // folded when another one loads.
    unfoldTo(tree.value, nodesWith(props.expandChecked ? [...expandedKeys, ...checkedKeys] : expandedKeys, newNodes))
  }

  function build() {
    const newNodes = grow(growth())
    chooseNode(null)
    applyRemembered(newNodes)
  }

  async function loadChildren(node: TreeNode<Item>) {
    const nodes = await loadBelow(node, props.loadApi!, growth())
    // A build during the wait replaces the nodes, and what was loaded for a node that is gone must
    // not touch the new tree.
    if (!tree.value.list.includes(node)) return
    // So far the loaded nodes hang only in their parent's children; this enters them in the list
    // and in byKey.
    tree.value = arrangeTree(tree.value.roots, rules.sorts)
    if (!nodes.length) return
    expandedKeys.push(node.key)
    applyRemembered(arrangeTree(nodes).list)
  }

  function toggle(node: TreeNode<Item>) {
    if (node.loading) return
    const expand = !node.expand
    if (expand) node.expand = true
    else setBranchExpanded(node, false)

    if (props.loadMode && props.loadApi && !node.disabled) {
      // Children that came with the data count as complete unless alwaysFirstLoad is set. A
      // successful load sets loaded, so the next unfolding doesn't ask again.
      const isComplete = node.loaded || (node.children.length > 0 && !props.alwaysFirstLoad)
      if (!expand) expandedKeys = expandedKeys.filter(key => key !== node.key)
      else if (!isComplete) void loadChildren(node)
    }
    triggerRef(tree)
    upToDate([node])
    report.expand(expand, node)
  }

  function tapCheckbox(node: TreeNode<Item>) {
    markNodes([node], node.checkedStatus === CHECKED ? UNCHECKED : CHECKED, below => !below.disabled)
    if (!props.expandChecked) return
    if (props.checkStrictly) {
      log.warn('多选时，当 checkStrictly 为 true 时，不支持选择自动展开子节点属性(expandChecked)')
    } else {
      setBranchExpanded(node, true)
    }
  }

  function tap(node: TreeNode<Item>) {
    // pickerGrowth disables every parent in this mode, so this must stand before the check for
    // disabled; after it, tapping a parent would do nothing.
    if (!props.showCheckbox && props.onlyRadioLeaf && !node.isLeaf) return toggle(node)
    if (node.disabled) return
    if (props.showCheckbox) tapCheckbox(node)
    else chooseNode(node.checkedStatus === CHECKED ? null : node)
    // No waiting keys are passed, so after a tap exactly the checked nodes are remembered.
    rememberMarks()
    triggerRef(tree)
    upToDate([node])
    report.change(props.showCheckbox ? queries.getCheckedKeys() ?? [] : node.key, node)
  }

  /** The keys that a page hands over; nothing when they don't fit the mode. */
  function readKeys(keys: unknown): TreeKey[] | undefined {
    if (props.showCheckbox) {
      if (Array.isArray(keys)) return keys
      log.warn(`setCheckedKeys 第一个参数非数组，传入的是[${keys}]`)
    } else {
      const key: unknown = Array.isArray(keys) ? keys[0] : keys
      if (isKey(key)) return [key]
      log.warn('setCheckedKeys 第一个参数字符串或数字，传入的是==>', keys)
    }
  }

  function setCheckedKeys(keys: TreeKey | readonly TreeKey[], flag = true) {
    const given = readKeys(keys)
    if (!given) return
    applyKeys(given, flag)

    const named = new Set(given.map(String))
    const others = checkedKeys.filter(key => !named.has(String(key)))
    // Say 7 is waiting and 8 is given, both without a node. With checkboxes both wait from now on,
    // as a single choice only 8 does, and with the flag off 8 is dropped while 7 goes on waiting.
    rememberMarks(!flag ? others : props.showCheckbox ? [...others, ...given] : given)

    if (flag && props.expandChecked) {
      if (props.showCheckbox) expandedKeys = [...checkedKeys]
      unfoldTo(tree.value, nodesWith(given))
    }
    triggerRef(tree)
  }

  function setExpandedKeys(keys: readonly TreeKey[] | 'all', flag = true) {
    if (keys !== 'all' && !Array.isArray(keys)) {
      return log.warn('setExpandedKeys 第一个参数非数组，传入的是===>', keys)
    }
    const nodes = keys === 'all' ? tree.value.list : nodesWith(keys)
    if (keys !== 'all') {
      const named = new Set(keys)
      // Switching on replaces the remembered keys by those that have a node; switching off only
      // takes the named ones out. With 'all' they stay as they were.
      expandedKeys = flag ? nodes.map(node => node.key) : expandedKeys.filter(key => !named.has(key))
    }
    if (flag) unfoldTo(tree.value, nodes)
    else for (const node of nodes) setBranchExpanded(node, false)
    triggerRef(tree)
  }

  return {
    tree,
    tap,
    toggle,
    textsFor,
    upToDate,
    growth,
    build,
    /** These two take effect when the next data comes. */
    rememberChecked(keys: readonly (TreeKey | null | undefined)[]) {
      // 0 is a valid key although it is falsy.
      checkedKeys = keys.filter(key => key === 0 || Boolean(key)) as TreeKey[]
    },
    rememberExpanded(keys: readonly TreeKey[]) {
      // Copied because loadChildren pushes into this list, which would otherwise change the
      // caller's array.
      expandedKeys = [...keys]
    },
    operations: { ...queries, setCheckedKeys, setExpandedKeys },
  }
}
