import { shallowRef } from 'vue'

/** The rows of a list that somebody has ticked, of those that it shows. */
export function useTicks<Row>(shown: () => readonly Row[]) {
  const ticked = shallowRef<readonly Row[]>([])
  return {
    ticked,
    tick(row: Row) {
      const isOn = !ticked.value.includes(row)
      // In the order in which they stand.
      ticked.value = shown().filter(other => (other === row ? isOn : ticked.value.includes(other)))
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
