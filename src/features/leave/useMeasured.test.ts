import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { endAfter } from './leaveForm'
import { useMeasured } from './useMeasured'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('moves the end along with a chosen start, but leaves a typed length and its end alone', async () => {
  const form = reactive({ startTime: '2024-05-06 09:00', endTime: '2024-05-07 18:00', hours: 0 })
  const measure = vi.fn(async () => ({ hours: 8 }))
  const { take } = effectScope().run(() => useMeasured(form, measure, endAfter))!

  form.startTime = '2024-05-08 10:00'
  await vi.advanceTimersByTimeAsync(50)
  expect(form).toEqual({ startTime: '2024-05-08 10:00', endTime: '2024-05-08 18:00', hours: 8 })
  expect(measure).toHaveBeenCalledOnce()

  take({ startTime: '2024-05-09 09:00', hours: 3 })
  await vi.advanceTimersByTimeAsync(50)
  expect(form).toEqual({ startTime: '2024-05-09 09:00', endTime: '2024-05-08 18:00', hours: 3 })
})

it('sends nothing whose length is unknown, and works it out again', async () => {
  const form = reactive({ startTime: '2024-05-06 09:00', endTime: '2024-05-07 18:00', hours: 0 })
  const measure = vi.fn(async () => ({ hours: 16 })).mockRejectedValueOnce('').mockRejectedValueOnce('')
  const { gap, settled } = effectScope().run(() => useMeasured(form, measure))!
  await vi.advanceTimersByTimeAsync(50)
  expect(gap.value).toBe('计算失败')
  for (const [isKnown, hours] of [[false, 0], [true, 16]] as const) {
    const answer = settled()
    await vi.advanceTimersByTimeAsync(50)
    expect([await answer, form.hours]).toEqual([isKnown, hours])
  }
})
