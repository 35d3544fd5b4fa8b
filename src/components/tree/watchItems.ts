import { isReactive, watch } from 'vue'
import { isLocked, itemsBelow, readField, type Growth } from './treeNode'

/**
 * Reports new data and changes in place that make other nodes. It follows no more than that: the rows in sight follow
 * what they show by themselves, while a watcher of every field in every record takes longer than all the rest.
 */
export function watchItems<Item extends object>(
  props: { data?: readonly Item[] }, growth: () => Growth<Item>, changed: () => void,
) {
  function follow(items: readonly Item[], growth: Growth<Item>) {
    const { names, sorts, isLeaf } = growth
    for (const item of items) {
      if (isReactive(item)) {
        readField(item, names.key)
        isLeaf(item)
        isLocked(item, names)
        if (sorts) readField(item, names.sort)
      }
      follow(itemsBelow(item, names), growth)
    }
  }

  watch(() => {
    const { data = [] } = props
    follow(data, growth())
    return { data }
  }, changed)
}
