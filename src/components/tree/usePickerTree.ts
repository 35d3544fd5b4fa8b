import { onScopeDispose, watch } from 'vue'
import type { PickerRules } from './pickerRules'
import { createPickerTree } from './pickerTree'
import type { PickerProps, TreeReport } from './treeProps'
import { watchItems } from './watchItems'

/** A picker tree that follows its control's properties. */
export function usePickerTree<Item extends object>(
  props: PickerProps<Item, boolean>, rules: PickerRules, report: TreeReport<Item>,
) {
  const picker = createPickerTree(props, rules, report)

  // Copies, so that a list that the page changes in place counts as well; and at once, before new data that comes with it.
  const atOnce = { immediate: true, flush: 'sync' } as const
  watch(() => [props.defaultCheckedKeys].flat(), picker.rememberChecked, atOnce)
  watch(() => [...props.defaultExpandedKeys ?? []], picker.rememberExpanded, atOnce)
  picker.build()

  let pending: ReturnType<typeof setTimeout> | undefined
  watchItems(props, picker.growth, () => {
    if (!rules.delay) return picker.build()
    pending ??= setTimeout(() => {
      pending = undefined
      picker.build()
    }, rules.delay)
  })
  onScopeDispose(() => clearTimeout(pending))

  return picker
}
