import { expect, test } from 'vitest'
import { isPeriodChosen, partName, partsOf, type ReportPeriod } from './reportPeriod'

const begun: ReportPeriod = { type: '', year: '', month: '', cyclenumber: '', starttime: '', endtime: '' }

test.each([
  ['a week', { type: 1, year: '2026', month: '05', cyclenumber: 2 }],
  ['a month', { type: 3, year: '2026', month: '05' }],
  ['a quarter', { type: 4, year: '2026', cyclenumber: 1 }],
  ['a year', { type: 6, year: '2026' }],
] as const)('%s is chosen only with all that its report needs', (_, chosen) => {
  expect(isPeriodChosen({ ...begun, ...chosen })).toBe(true)
  for (const field of Object.keys(chosen).slice(1)) expect(isPeriodChosen({ ...begun, ...chosen, [field]: '' })).toBe(false)
})

test('parts are counted by the server or have names of their own, with the days of each', () => {
  const days = { starttime: '2026-05-01', endtime: '2026-05-07' }
  expect(partsOf(1, [days, days])).toEqual([{ id: 1, name: '第1周', ...days }, { id: 2, name: '第2周', ...days }])
  expect(partsOf(5, [days])).toEqual([{ id: 1, name: '上半年', ...days }, { id: 2, name: '下半年' }])
  expect([partName(2, '3'), partName(2, 4), partName(4, 0), partName(3, 1)]).toEqual(['下旬', '', '', ''])
})
