import { expect, test } from 'vitest'
import { m } from '@/common/m'
import { anomalyText, canAgree, correctedTime } from './signInMonths'

const day = (date: string) => ({ id: date, date, signed: [], isWaiting: true })

test.each([
  [[], '17:29:00', true],
  [[day('2026-05-11')], '17:29:00', true],
  [[day('2026-05-11'), day('2026-05-12')], '17:29:00', false],
  [[day('2026-05-12')], '17:30:00', false],
  [[day('2026-05-12')], '17:30:01', true],
])('today can be agreed to after its end: %j at %s', (days, time, expected) => {
  expect(canAgree(days, '17:30:00', m(`2026-05-12 ${time}`))).toBe(expected)
})

test('an anomaly says how long it was', () => {
  expect(anomalyText('1', 3725)).toBe('/01:02:05')
  expect(anomalyText(1, 0)).toBe('')
  expect(anomalyText(0, 60)).toBe('')
})

test.each([
  ['2026-05-11 07:50:00', 2, '18:00', '2026-05-11 18:00'],
  ['2026-05-31 20:00:00', 2, '05:30', '2026-06-01 05:30'],
  ['2026-05-31 20:00:00', 2, '23:30', '2026-05-31 23:30'],
  ['2026-05-31 20:00:00', 1, '19:30', '2026-05-31 19:30'],
] as const)('work begun at %s is corrected on its own day: %i at %s', (SigedTime, kind, time, expected) => {
  expect(correctedTime({ ID: 1, SigedTime }, kind, time)).toBe(expected)
})
