import { expect, it, vi } from 'vitest'
import { completed, isComplete, totalOf } from './items'

it.each([
  ['3', '0.1', '0.30'],
  ['1.1', '1.15', '1.27'],
  [600, '7.85', '4710.00'],
  ['0', '5', '0.00'],
  ['', 'abc', '0.00'],
])('%s at %s make %s', (num, price, total) => expect(totalOf({ num, price })).toBe(total))

it('dates a row today and gives it the usual unit, unless it says otherwise', () => {
  vi.useFakeTimers({ now: new Date('2026-12-16T23:30:00') })
  expect(completed({ name: '柴油' }, ['桶', '升'])).toMatchObject({ time: '2026-12-16', unit: '桶', total: '0.00' })
  expect(completed({ time: '2026-12-01 08:00:00', unit: '升' }, [])).toMatchObject({ time: '2026-12-01', unit: '升' })
  vi.useRealTimers()
})

it('is complete with a quantity of 0, whatever else the server has put into a row', () => {
  const row = { time: '2026-12-16', name: '柴油', unit: '桶', num: 0, price: '5', note: '' }
  expect(isComplete(row)).toBe(true)
  expect(isComplete({ ...row, price: '' })).toBe(false)
})
