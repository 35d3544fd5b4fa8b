import { expect, test } from 'vitest'
import { m } from '@/common/m'
import { anomalyText, canAgree } from './signInMonths'

const day = (date: string) => ({ date, signed: [], isWaiting: true })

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
