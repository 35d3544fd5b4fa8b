import { log } from '@/kit/log'
import type { PickerRules } from './pickerRules'
import { arrangeTree, growNodes, isLocked, readField, type Growth, type TreeNode } from './treeNode'
import { fieldNames, type PickerProps } from './treeProps'

/** How a picker turns its items into nodes. */
export function pickerGrowth<Item extends object>(props: PickerProps<Item, boolean>, { sorts }: PickerRules): Growth<Item> {
  const names = fieldNames(props)
  const onlyLeaves = !props.showCheckbox && props.onlyRadioLeaf
  return {
    names,
    sorts,
    expandAll: props.defaultExpandAll,
    copies: true,
    growsLater: Boolean(props.loadMode && props.loadApi),
    isLeaf: item => (props.isLeafFn ? props.isLeafFn(item) : readField(item, names.leaf)),
    isDisabled(item, isLeaf, parent) {
      const locked = isLocked(item, names)
      if (onlyLeaves) return locked || !isLeaf || Boolean(parent && readField(parent.originItem, 'disabled'))
      return locked || Boolean(props.inheritParentDisabled && parent?.disabled)
    },
  }
}

/** Enters items below a node, except those that it already has, and gives their nodes. */
function addItems<Item extends object>(node: TreeNode<Item>, items: readonly Item[], growth: Growth<Item>) {
  const known = new Set(arrangeTree(node.children).byKey.keys())
  const added = items.filter(item => {
    const key = String(readField(item, growth.names.key))
    return !known.has(key) && known.add(key)
  })
  const nodes = growNodes(added, growth, node)
  node.children.push(...nodes)
  Object.assign(node.originItem, { [growth.names.children]: node.children.map(child => child.originItem) })
  return nodes
}

/** Loads what lies below a node and gives the new nodes. After a failure the next unfolding asks again. */
export async function loadBelow<Item extends object>(
  node: TreeNode<Item>, load: NonNullable<PickerProps<Item, boolean>['loadApi']>, growth: Growth<Item>,
) {
  node.loading = true
  let nodes: TreeNode<Item>[] = []
  try {
    nodes = addItems(node, await load({ ...node }), growth)
    node.loaded = true
    node.isLeaf = !node.children.length
    node.showArrow = !node.isLeaf
  } catch (reason) {
    log.error(`[${node.label}]的下级加载失败`, reason)
  }
  node.loading = false
  node.expand = node.expand && node.children.length > 0
  return nodes
}
