import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { debounce, useDoubleClick } from './timing'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('runs the last call of a burst', () => {
  const save = vi.fn()
  const saveSoon = debounce(save)
  saveSoon(1)
  vi.advanceTimersByTime(299)
  saveSoon(2)
  vi.advanceTimersByTime(299)
  expect(save).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(save).toHaveBeenCalledExactlyOnceWith(2)
})

it('tells a double tap from two taps', () => {
  const edit = vi.fn()
  const tap = useDoubleClick(edit)
  for (const pause of [0, 400, 200]) {
    vi.advanceTimersByTime(pause)
    tap()
  }
  expect(edit).toHaveBeenCalledOnce()
})
