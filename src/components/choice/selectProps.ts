import type { Numeric } from '@/common/answers'

export interface SelectProps<Option extends object, Multiple extends boolean> {
  title?: string
  list?: readonly Option[]
  /** The names of the fields that hold an option's text, its value, and whether it can't be picked. */
  label?: string
  value?: string
  disabledKey?: string
  /** The current value, or the list of them. */
  checked?: unknown
  multiple?: Multiple & boolean
  /** Of several, all that are shown can be picked at once. */
  allowAll?: boolean
  /** A tap on the current option clears the choice. */
  clearable?: boolean
  /** Even a short list can be searched. */
  search?: boolean
  /** Offers the searched text as a new option. */
  allowCreate?: boolean
  /** Shows the option "不合格" in red. */
  highlightUnqualified?: boolean
  emptyText?: string
  confirmText?: string
  /** Without it only a choice or the page closes the sheet. */
  maskClosable?: boolean
  /** In per cent of the page. */
  height?: Numeric
  /** The default slot takes the place of the options. */
  useSlot?: boolean

  allowAdd?: boolean
  allowEdit?: boolean
  allowDelete?: boolean
  addText?: string
  /** The title under which an option is renamed, and what is asked before one is deleted. */
  editText?: string
  deleteQuestion?: string
  /** The name under which `edit` carries the new text. */
  crudValueKey?: string
  /** The page asks for names and confirmations itself. */
  customCrud?: boolean
  closeOnCustomCrud?: boolean
}

export interface SelectEvents<Option extends object, Multiple extends boolean> {
  /** An empty record when the choice was cleared; nothing when the page fills the sheet itself. */
  select: [choice: Multiple extends true ? MultiSelectResult<Option> : Option]
  close: []
  /** Without a text when the page asks for it itself. */
  add: [text: string]
  edit: [change: { item: Option } & Record<string, unknown>]
  delete: [option: Option]
}

/** The answer of a choice of several. */
export interface MultiSelectResult<Option> {
  /** The picked values, in the order in which they were picked. */
  value: unknown[]
  label: unknown[]
  selected: Option[]
}
