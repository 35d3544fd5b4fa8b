import { shallowRef, watch, type Ref } from 'vue'
import { debounce } from '@/common/timing'

/**
 * What somebody types to search for a text. The search follows a moment behind: a tap may end a word that the keyboard goes
 * on with, and means the row that was seen. `untilFree` may hold it back longer.
 */
export function useSearchText(text: Ref<string>, untilFree?: () => Promise<unknown>) {
  const typed = shallowRef(text.value)
  watch(typed, debounce(async () => {
    await untilFree?.()
    text.value = typed.value.trim()
  }))
  // Behind a blank somebody may type on.
  watch(text, now => { if (now !== typed.value.trim()) typed.value = now })
  return typed
}
