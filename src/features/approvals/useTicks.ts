import { shallowRef } from 'vue'

/** The rows of a list that somebody has ticked, of those that it shows. */
export function useTicks<Row>(shown: () => readonly Row[]) {
  const ticked = shallowRef<readonly Row[]>([])
  return {
    ticked,
    tick(row: Row) {
      const others = ticked.value.filter(other => other !== row)
      ticked.value = others.length < ticked.value.length ? others : [...others, row]
    },
    tickAll() {
      ticked.value = ticked.value.length === shown().length ? [] : shown()
    },
    /** After the list has changed. */
    keepShown() {
      ticked.value = ticked.value.filter(row => shown().includes(row))
    },
  }
}
