import { computed, shallowRef, type Ref } from 'vue'

export const trimmed = <Value>(text: Value) => (typeof text === 'string' ? text.trim() : text) as Value

/**
 * For a field whose text is kept without the blanks at its ends. While somebody writes they stay in the field: a keyboard
 * puts one behind each word that is picked from its suggestions, and the next word follows it.
 */
export function useTrimmed<Text>(text: Ref<Text>) {
  const typed = shallowRef(text.value)
  return computed({
    get: () => (trimmed(typed.value) === text.value ? typed.value : text.value),
    set(now) {
      typed.value = now
      text.value = trimmed(now)
    },
  })
}
