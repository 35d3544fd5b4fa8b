import { computed, shallowRef } from 'vue'

/** The rows of a list that somebody has ticked, in the order in which it shows them; what it no longer shows isn't ticked either. */
export function useTicks<Row>(shown: () => readonly Row[]) {
  const chosen = shallowRef<readonly Row[]>([])
  const ticked = computed({
    get: () => shown().filter(row => chosen.value.includes(row)),
    set: (rows: readonly Row[]) => { chosen.value = rows },
  })
  return {
    ticked,
    tick(row: Row) {
      ticked.value = ticked.value.includes(row) ? ticked.value.filter(other => other !== row) : [...ticked.value, row]
    },
    tickAll() {
      ticked.value = ticked.value.length === shown().length ? [] : shown()
    },
  }
}
