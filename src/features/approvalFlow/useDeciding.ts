import { ref, shallowRef, watch } from 'vue'
import type { Tickable } from './ticks'

/**
 * The dialog in which a request is agreed to or not. It closes once there is nothing to decide any more: somebody was
 * quicker, or only the answer got lost.
 */
export function useDeciding(mayDecide: () => unknown) {
  const isAgreed = ref(true)
  const isDeciding = ref(false)
  watch(() => Boolean(mayDecide()), may => { if (!may) isDeciding.value = false })

  return {
    isAgreed,
    isDeciding,
    begin(agrees = true) {
      isAgreed.value = agrees
      isDeciding.value = true
    },
  }
}

const idOf = ({ ID, id }: Tickable) => ID ?? id

/** The same for rows of a list, whose dialog closes once none of them waits there. */
export function useChosen<Row extends Tickable>(waiting: () => readonly Row[]) {
  const chosen = shallowRef<readonly Row[]>([])
  const isOpen = ref(false)
  watch(waiting, rows => {
    const ids = new Set(rows.map(idOf))
    if (!chosen.value.some(row => ids.has(idOf(row)))) isOpen.value = false
  })
  return { chosen, isOpen }
}
