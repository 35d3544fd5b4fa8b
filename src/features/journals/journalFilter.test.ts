import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/kit/storage'
import { beginFilter, keepFilter, queryOf } from './journalFilter'

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-03-15T09:00:00+08:00') })
  storage.set('stafflog_filter', { proid: 7, types: ['1', 7], unreadOnly: true, scope: 'type2' })
})

test('a list begins as another one was left, with the last month', () => {
  const journals = { start: '2026-02-13', end: '2026-03-15', proid: '7', is_read: '0' }
  expect(queryOf('mine', beginFilter('mine'))).toEqual({ ...journals, mine: 1, staff: 0, types: '1' })
  expect(queryOf('points', beginFilter('points'))).toEqual({ ...journals, mine: 0, staff: 1, types: '2', org_all: 1 })
  keepFilter('staff', { ...beginFilter('staff'), types: [], unreadOnly: false })
  expect(queryOf('staff', beginFilter('staff'))).toEqual({ ...journals, mine: 0, staff: 1, types: '0,1,2,3', is_read: '' })
  expect(queryOf('points', beginFilter('points'))).toEqual({ proid: '7', date: '', period: '' })
})
