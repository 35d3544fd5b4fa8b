import { watch } from 'vue'
import { createCompactTree } from './compactTree'
import type { CompactProps, TreeReport } from './treeProps'
import { watchItems } from './watchItems'

/** A compact tree that follows its control's properties. */
export function useCompactTree<Item extends object>(props: CompactProps<Item, boolean>, report: TreeReport<Item>) {
  const compact = createCompactTree(props, report)
  compact.build()
  watchItems(props, compact.growth, compact.build)

  // By content: a list that a template writes out is a new one at every drawing of the page.
  watch(() => JSON.stringify(props.defaultCheckedKeys), compact.markDefaults)
  watch(() => JSON.stringify([props.defaultExpandedKeys, props.defaultExpandAll]), compact.unfoldDefaults)

  return compact
}
