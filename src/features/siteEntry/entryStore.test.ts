/*
 * Checks which remembered registration is recent enough to be shown again.
 */
import { expect, it, vi } from 'vitest'
import { isLastRecordValid } from './entryStore'

const HOUR = 3_600_000
const now = new Date(2025, 2, 13, 8).getTime()

// The limit itself is out: exactly 24 hours fails. An unreadable `createTime` falls back to
// `ctime`, times 1000.
it.each([
  ['sent 23 hours ago', { entry_id: 5, timestamp: now - 23 * HOUR }, true],
  ['sent 24 hours ago', { entry_id: 5, timestamp: now - 24 * HOUR }, false],
  ['dated by its text', { id: '5', createTime: '2025-03-12 09:00:00' }, true],
  ['dated by its seconds', { id: 5, createTime: '?', ctime: (now - HOUR) / 1000 }, true],
  ['without a date', { id: 5 }, false],
  ['without an id', { timestamp: now }, false],
])('opens the last registration again: %s', (_, record, isValid) => {
  // The age is measured against `Date.now()`, so the clock must stand still first.
  vi.useFakeTimers({ now })
  expect(isLastRecordValid(record)).toBe(isValid)
  vi.useRealTimers()
})
