/*
 * Drives the link between typed text and search text in both directions, on fake timers.
 */
import { nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { useSearchText } from './useSearchText'

test('a search follows the typing, keeps the blank behind which somebody types on, and is emptied from elsewhere', async () => {
  vi.useFakeTimers()
  const text = ref('')
  const typed = useSearchText(text)
  typed.value = 'box '
  await nextTick()
  // The watcher has run by now, but the debounce still holds the write back.
  expect(text.value).toBe('')
  await vi.runAllTimersAsync()
  await nextTick()
  expect([text.value, typed.value]).toEqual(['box', 'box '])
  text.value = ''
  await nextTick()
  expect(typed.value).toBe('')
  vi.useRealTimers()
})
