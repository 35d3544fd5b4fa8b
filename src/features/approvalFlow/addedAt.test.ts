import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { addedAt } from './addedAt'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 0, 1, 0, 5) }))
afterEach(() => void vi.useRealTimers())

it.each([
  ['2026-01-01 00:01:00', '00:01'],
  ['2025-12-31 23:59:00', '昨天 23:59'],
  ['2025-12-30 09:05:00', '前天 09:05'],
  ['2025-12-29 09:05:00', '12月29日 09:05'],
  ['2026-01-02 08:00:00', '1月2日 08:00'],
  ['', ''],
])('"%s" was added "%s"', (time, text) => expect(addedAt(time)).toBe(text))
