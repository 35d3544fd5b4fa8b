import type { FieldNames, TreeKey, TreeNode } from './treeNode'

interface FieldProps {
  valueField?: string
  labelField?: string
  childrenField?: string
  disabledField?: string
  appendField?: string
  leafField?: string
}

interface PickerFieldProps extends FieldProps {
  /** Field names in one record, before the single ones. */
  field?: Partial<FieldNames> & { value?: string }
  sortField?: string
}

/** What all tree controls understand. `Multiple` follows `showCheckbox` and types what `change` reports. */
export interface TreeProps<Item extends object, Multiple extends boolean> extends FieldProps {
  /** The tree follows whatever it reads of reactive records. Thousands of them open quicker from a `shallowRef`. */
  data?: readonly Item[]
  /** Several nodes can be marked; otherwise one is chosen. */
  showCheckbox?: Multiple & boolean
  showRadioIcon?: boolean
  defaultCheckedKeys?: TreeKey | readonly TreeKey[] | null
  defaultExpandedKeys?: readonly TreeKey[]
  defaultExpandAll?: boolean
  /** Unfolds the way to the marked nodes. */
  expandChecked?: boolean
  /** Every mark stands for its node alone. */
  checkStrictly?: boolean
  /** The page may mark disabled nodes. */
  checkedDisabled?: boolean
  /** Disabled nodes are part of what is reported. */
  packDisabledkey?: boolean
  onlyRadioLeaf?: boolean
  themeColor?: string
  /** Per level, in rpx. */
  indent?: number
}

export interface PickerProps<Item extends object, Multiple extends boolean>
  extends TreeProps<Item, Multiple>, PickerFieldProps {
  /** A disabled node disables everything below it. */
  inheritParentDisabled?: boolean
  /** Takes the place of the leaf field. */
  isLeafFn?: (item: Item) => boolean
  /** Children are loaded when their node is first unfolded. */
  loadMode?: boolean
  loadApi?: (node: TreeNode<Item>) => readonly Item[] | Promise<readonly Item[]>
  /** Loads also for nodes that already have children. */
  alwaysFirstLoad?: boolean
}

export interface CompactProps<Item extends object, Multiple extends boolean> extends TreeProps<Item, Multiple> {
  showSelectionIcon?: boolean
  /** A tap on the chosen node clears the choice. */
  clearable?: boolean
  /** In rpx. */
  rowHeight?: number
}

/** Sent for taps only. */
export interface TreeEvents<Item extends object, Multiple extends boolean> {
  change: [chosen: Multiple extends true ? TreeKey[] : TreeKey, node: TreeNode<Item>]
  expand: [expand: boolean, node: TreeNode<Item>]
}

/** How the core tells its control of a tap. */
export interface TreeReport<Item extends object> {
  change: (chosen: TreeKey | TreeKey[], node: TreeNode<Item>) => void
  expand: (expand: boolean, node: TreeNode<Item>) => void
}

export function fieldNames(props: PickerFieldProps): FieldNames {
  const { field = {} } = props
  return {
    key: field.key ?? field.value ?? props.valueField ?? 'value',
    label: field.label ?? props.labelField ?? 'label',
    children: field.children ?? props.childrenField ?? 'children',
    disabled: field.disabled ?? props.disabledField ?? 'disabled',
    append: field.append ?? props.appendField ?? 'append',
    leaf: field.leaf ?? props.leafField ?? 'leaf',
    sort: field.sort ?? props.sortField ?? 'sort',
  }
}
