import { expect, it } from 'vitest'
import { m } from '@/common/m'
import { columnsOf, dateOf, valuesOf } from './dateWheel'

it.each([
  { format: 'YYYY-MM-DD', values: [2024, 2, 31], written: '2024-02-29' },
  { format: 'YYYY-MM', values: [2025, 2], written: '2025-02' },
  { format: 'MM', values: [9], written: '09' },
  { format: 'HH:mm', values: [9, 15], written: '09:15' },
  { format: 'YYYY-MM-DD HH:mm:ss', values: [2026, 12, 1, 0, 5, 9], written: '2026-12-01 00:05:09' },
])('writes $values as $written, also on the 31st', ({ format, values, written }) => {
  expect(dateOf(format, values, m('2024-01-31 13:14:15')).format(format)).toBe(written)
})

it('has a column for each unit of the format, in the given steps, and starts on a step', () => {
  const date = m('2023-02-10 08:47')
  const steps = { minuteInterval: '30' }
  expect(columnsOf('DD HH:mm', date, steps).map(column => column.length)).toEqual([28, 24, 2])
  expect(valuesOf('DD HH:mm', date, steps)).toEqual([10, 8, 30])
})
