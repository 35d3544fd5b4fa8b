import { isReactive, watch } from 'vue'
import { readField } from './treeNode'
import { fieldNames, type TreeProps } from './treeProps'

/**
 * Reports new data and changes deep inside it. It follows only the fields that make the nodes: a deep watcher follows
 * every field of every record, which takes longer than all the rest.
 */
export function watchItems<Item extends object>(props: TreeProps<Item, boolean>, changed: () => void) {
  function follow(items: readonly object[], names: string[], children: string) {
    for (const item of items) {
      for (const name of names) readField(item, name)
      const below = readField(item, children)
      if (Array.isArray(below)) follow(below, names, children)
    }
  }

  watch(() => {
    const { data = [] } = props
    const { label, disabled, children } = fieldNames(props)
    if (isReactive(data)) follow(data, [label, disabled], children)
    return { data }
  }, changed)
}
