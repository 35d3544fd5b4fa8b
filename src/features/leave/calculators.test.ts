import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { api } from '@/common/api'
import { storage } from '@/kit/storage'
import { inWorkDays } from './leaveForm'
import {
  calcLeaveDaysAndHours, calcLeaveDisplayDays, calcLeaveDuration, calcLeaveEndTime, calcLeaveTotalHours, fetchHolidayOptions,
  hasExcludedNonWorkDuration } from './LeaveTimeCalculator'
import { calcOvertimeDuration, calcOvertimeEndTime } from './OvertimeCalculator'

vi.mock('@/common/api', () => ({ api: { attendanceHolidayList: vi.fn() } }))

/** Monday the 6th of May 2024 is no holiday here. */
const usual = {
  workStartTime: '09:00', workEndTime: '18:00', restStartTime: '12:00', restEndTime: '13:00', workSystem: 8, workdays: [1, 2, 3, 4, 5],
}
const withoutRest = { ...usual, workStartTime: '08:00', workEndTime: '17:00', restStartTime: '', restEndTime: '' }
const long = { ...usual, workStartTime: '08:00' }
const morning = { ...withoutRest, workEndTime: '12:00', workSystem: 4 }
const free = { ...usual, isFreeShift: true }
const schemes = { usual, withoutRest, long, morning, free }
/** "06 09:00" is in May 2024. */
const at = (time: string) => `2024-05-${time}`

function calendar(days: Record<string, 0 | 1>) {
  storage.set('info', { ID: 1, org_identities_id: Math.random(), attendance: { auto_holiday: 1 } })
  const data = Object.entries(days).map(([day, Type]) => ({ DateSet: at(day), Type }))
  vi.mocked(api.attendanceHolidayList).mockResolvedValue({ status: 1000, message: '', data } as never)
}

beforeEach(() => {
  setActivePinia(createPinia())
  storage.remove('info')
  vi.mocked(api.attendanceHolidayList).mockReset()
})

it.each<[keyof typeof schemes, string, string, number, number]>([
  ['usual', '06 09:00', '06 18:00', 8, 1],
  ['usual', '06 09:00', '06 12:00', 3, 0.5],
  ['usual', '06 13:00', '06 18:00', 5, 0.5],
  ['usual', '06 12:30', '06 18:00', 5, 0.5],
  ['usual', '06 10:00', '06 18:00', 7, 0.88],
  ['usual', '06 08:00', '06 20:00', 8, 1],
  ['usual', '10 09:00', '13 18:00', 16, 2],
  ['usual', '06 14:00', '08 11:00', 14, 1.75],
  ['usual', '06 18:00', '07 09:00', 0, 0],
  ['usual', '11 09:00', '12 18:00', 0, 0],
  ['usual', '06 09:00', '06 09:00', 0, 0],
  ['long', '06 08:00', '08 18:00', 26, 3],
  ['withoutRest', '06 08:00', '06 12:00', 4, 0.5],
  ['withoutRest', '06 12:00', '06 17:00', 5, 0.5],
  ['morning', '06 08:00', '07 12:00', 8, 2],
  ['free', '06 09:00', '06 18:00', 8, 1],
  ['free', '06 09:00', '06 11:00', 2, 0.25],
  ['free', '06 09:00', '07 10:00', 16, 2],
  ['free', '06 22:00', '07 06:00', 8, 1],
])('%s: a leave from %s to %s takes %d hours and %d days', async (scheme, from, to, hours, days) => {
  const options = { ...schemes[scheme], startTime: at(from), endTime: at(to) }
  expect(await calcLeaveDuration(options)).toBe(hours)
  expect(await calcLeaveDisplayDays(options)).toBe(days)
})

it.each([
  [8, 8, 1, 0], [7.98, 8, 0, 7.98], [20, 8, 2, 4], [22.8, 7.6, 3, 0],
])('%d hours, %d a day, are %d days and %d hours', (total, daily, days, hours) => {
  expect(inWorkDays(total, daily)).toEqual({ days, hours })
})

it('leaves out holidays and counts the days worked in their place, and nothing without the calendar', async () => {
  const overWeekend = { ...usual, startTime: at('10 09:00'), endTime: at('13 18:00') }
  expect(await hasExcludedNonWorkDuration(overWeekend)).toBe(true)
  calendar({ 11: 1, 13: 0 })
  expect(await calcLeaveDuration(overWeekend)).toBe(16)
  expect(await hasExcludedNonWorkDuration({ ...overWeekend, endTime: at('11 18:00') })).toBe(false)
  calendar({})
  vi.mocked(api.attendanceHolidayList).mockRejectedValue('')
  await expect(calcLeaveDuration(overWeekend)).rejects.toBe('')
})

it('asks for a part of the calendar once, and again for another company', async () => {
  const asked = () => vi.mocked(api.attendanceHolidayList).mock.calls.map(([window]) => Object.values(window as object)[1])
  await fetchHolidayOptions(at('06 09:00'))
  expect(asked()).toEqual([])
  calendar({})
  await Promise.all([fetchHolidayOptions(at('06 09:00')), fetchHolidayOptions(at('06 10:00'))])
  await fetchHolidayOptions(at('06 09:00'), undefined, 21)
  await fetchHolidayOptions(at('06 09:00'), '2024-09-01 09:00')
  calendar({})
  await fetchHolidayOptions(at('06 09:00'), '2024-09-01 09:00')
  expect(asked()).toEqual(['2024-08-04', '2024-08-07', '2024-09-01', '2024-09-01'])
})

it.each<[keyof typeof schemes, string, number, number, number, string]>([
  ['usual', '06 09:00', 1, 0, 8, '06 18:00'],
  ['usual', '06 09:00', 0.5, 0, 3, '06 12:00'],
  ['usual', '06 09:00', 1.5, 0, 11, '07 12:00'],
  ['usual', '06 13:00', 1.5, 0, 13, '07 18:00'],
  ['usual', '06 10:00', 1.5, 0, 12, '07 15:00'],
  ['usual', '06 09:00', 1.7, 0, 11, '07 12:00'],
  ['usual', '06 09:00', 0, 2.5, 2.5, '06 11:30'],
  ['usual', '06 11:00', 0, 1, 1, '06 12:00'],
  ['usual', '06 14:00', 0, 4, 4, '06 18:00'],
  ['usual', '06 14:00', 0, 4.5, 4.5, '07 09:30'],
  ['usual', '10 14:00', 1, 0, 8, '13 14:00'],
  ['usual', '11 10:00', 1, 0, 8, '13 18:00'],
  ['usual', '06 19:00', 0, 3, 3, '07 12:00'],
  ['usual', '06 07:00', 0, 3, 3, '06 12:00'],
  ['withoutRest', '06 08:00', 0.5, 0, 4.5, '06 12:30'],
  ['free', '06 09:00', 1, 0, 8, '06 18:00'],
  ['free', '06 09:00', 2, 0, 16, '07 08:00'],
  ['free', '06 20:00', 1, 0, 8, '07 04:00'],
])('%s: a leave from %s over %d days and %d hours takes %d hours, until %s', async (scheme, from, days, hours, total, end) => {
  const options = { ...schemes[scheme], startTime: at(from), days, hours }
  expect(calcLeaveTotalHours(options)).toBeCloseTo(total)
  expect(await calcLeaveEndTime(options)).toBe(at(end))
})

it.each([
  ['06 09:00', '06 12:00', 0.5, 0],
  ['06 10:00', '06 18:00', 0.5, 3],
  ['06 14:00', '08 11:00', 1.5, 2],
])('a leave from %s to %s is one of %d days and %d hours', async (from, to, days, hours) => {
  expect(await calcLeaveDaysAndHours({ ...usual, startTime: at(from), endTime: at(to) })).toMatchObject({ days, hours })
})

it.each<[keyof typeof schemes, string, string, number]>([
  ['usual', '06 17:00', '06 21:00', 180],
  ['usual', '06 07:00', '06 10:00', 120],
  ['usual', '06 10:00', '06 17:00', 0],
  ['usual', '06 18:00', '07 00:00', 359],
  ['usual', '06 18:00', '07 10:00', 899],
  ['usual', '11 00:00', '12 00:00', 1439],
  ['usual', '06 21:00', '06 18:00', 0],
  ['free', '06 09:00', '06 18:00', 480],
  ['free', '11 09:00', '11 18:00', 540],
  ['free', '06 18:00', '07 00:00', 360],
])('%s: overtime from %s to %s counts %d minutes', async (scheme, from, to, minutes) => {
  expect(await calcOvertimeDuration({ ...schemes[scheme], startTime: at(from), endTime: at(to) }) * 60).toBeCloseTo(minutes)
})

it.each<[keyof typeof schemes, string, number | string, string]>([
  ['usual', '06 18:00', 3, '06 21:00'],
  ['usual', '06 10:00', 2, '06 20:00'],
  ['usual', '06 07:00', 3, '06 19:00'],
  ['usual', '06 18:00', 6, '07 00:01'],
  ['usual', '06 20:00', 15, '07 20:01'],
  ['usual', '10 20:00', 10, '11 06:01'],
  ['usual', '06 18:00', '1.5', '06 19:30'],
  ['usual', '06 18:00', 0, '06 18:00'],
  ['free', '06 11:00', 2, '06 14:00'],
  ['free', '11 11:00', 2, '11 13:00'],
  ['free', '06 12:30', 1, '06 14:00'],
  ['free', '06 23:00', 2, '07 01:00'],
])('%s: overtime from %s over %s hours ends %s', async (scheme, from, hours, end) => {
  expect(await calcOvertimeEndTime({ ...schemes[scheme], startTime: at(from), hours })).toBe(at(end))
})

it('finds no end where nobody ever works', async () => {
  const resting = { ...usual, restStartTime: '09:00', restEndTime: '18:00' }
  expect(await calcLeaveEndTime({ ...resting, startTime: at('06 09:00'), days: 1 })).toBe('')
})
