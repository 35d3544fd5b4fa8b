import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { api } from '@/common/api'
import { storage } from '@/kit/storage'
import { beginLeave, endAfter } from './leaveForm'
import { calcLeaveDisplayDays, calcLeaveDuration, calcLeaveEndTime, calcLeaveTotalHours } from './LeaveTimeCalculator'
import { beginOvertime } from './overtime'
import { calcOvertimeDuration, calcOvertimeEndTime } from './OvertimeCalculator'
import { ownScheme } from './scheme'

vi.mock('@/common/api', () => ({ api: { attendanceHolidayList: vi.fn() } }))

/** "06 20:00" is on Monday the 6th of May 2024; Thursday the 9th is a holiday. */
const at = (time: string) => `2024-05-${time}`
const schemes = {
  night: { starttime: '20:00:00', endtime: '05:00:00', reststarttime: '00:00:00', restendtime: '01:00:00', hour: 8 },
  breakOverMidnight: { starttime: '20:00:00', endtime: '06:00:00', reststarttime: '23:30:00', restendtime: '00:30:00', hour: 9 },
  untilMidnight: { starttime: '16:00:00', endtime: '00:00:00', hour: 8 },
}

function work(scheme: keyof typeof schemes) {
  storage.set('info', { ID: 1, attendance: { ...schemes[scheme], days: '1,2,3,4,5', auto_holiday: 1 } })
  return ownScheme()
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.mocked(api.attendanceHolidayList).mockImplementation(async window => {
    const { start_date } = window as { start_date: string }
    const holidays = [at('09')].filter(day => day >= start_date)
    return { status: 1000, message: '', data: holidays.map(DateSet => ({ DateSet, Type: 0 })) } as never
  })
})

it.each<[what: string, scheme: keyof typeof schemes, from: string, to: string, hours: number, days: number]>([
  ['one night', 'night', '06 20:00', '07 05:00', 8, 1],
  ['the time around it', 'night', '06 12:00', '07 12:00', 8, 1],
  ['until its break', 'night', '06 20:00', '07 00:00', 4, 0.5],
  ['from its break on', 'night', '07 01:00', '07 05:00', 4, 0.5],
  ['a part of it', 'night', '06 22:00', '07 02:00', 3, 0.38],
  ['two nights and a half', 'night', '06 20:00', '09 00:00', 20, 2.5],
  ['the night before a holiday', 'night', '08 20:00', '09 05:00', 8, 1],
  ['the night of a holiday', 'night', '09 20:00', '10 05:00', 0, 0],
  ['the end of that night', 'night', '10 01:00', '10 05:00', 0, 0],
  ['the night into a weekend', 'night', '10 20:00', '11 05:00', 8, 1],
  ['the night into a Monday', 'night', '12 20:00', '13 05:00', 0, 0],
  ['over a weekend', 'night', '10 20:00', '14 05:00', 16, 2],
  ['the day between two nights', 'night', '07 05:00', '07 20:00', 0, 0],
  ['until a break over midnight', 'breakOverMidnight', '06 20:00', '06 23:30', 3.5, 0.5],
  ['from within that break on', 'breakOverMidnight', '07 00:10', '07 06:00', 5.5, 0.5],
  ['a shift that ends at midnight', 'untilMidnight', '06 16:00', '07 00:00', 8, 1],
  ['half of one without a break', 'untilMidnight', '06 16:00', '06 20:00', 4, 0.5],
])('a leave for %s (%s, %s to %s) takes %d hours and %d days', async (_, scheme, from, to, hours, days) => {
  const options = { ...work(scheme), startTime: at(from), endTime: at(to) }
  expect([await calcLeaveDuration(options), await calcLeaveDisplayDays(options)]).toEqual([hours, days])
})

it.each([
  ['06 20:00', 1, 0, 8, '07 05:00'],
  ['06 20:00', 0.5, 0, 4, '07 00:00'],
  ['07 01:00', 0.5, 0, 4, '07 05:00'],
  ['06 20:00', 2.5, 0, 20, '09 00:00'],
  ['08 20:00', 2, 0, 16, '11 05:00'],
  ['06 23:00', 0, 2, 2, '07 02:00'],
  ['07 09:00', 1, 0, 8, '08 05:00'],
])('a leave from %s over %d nights and %d hours takes %d hours, until %s', async (from, days, hours, total, end) => {
  const options = { ...work('night'), startTime: at(from), days, hours }
  expect([calcLeaveTotalHours(options), await calcLeaveEndTime(options)]).toEqual([total, at(end)])
})

it.each([
  ['after a night', '07 05:00', '07 07:00', 2],
  ['with the night', '06 20:00', '07 07:00', 2],
  ['before and after it', '06 18:00', '07 07:00', 4],
  ['the whole day between two', '07 05:00', '07 20:00', 15],
  ['in the night alone', '06 21:00', '07 04:00', 0],
  ['in the night of a holiday', '09 20:00', '10 05:00', 9],
  ['after the last night of a week', '11 05:00', '11 09:00', 4],
  ['on a weekend', '11 20:00', '12 05:00', 9],
])('overtime %s, %s to %s, takes %d hours', async (_, from, to, hours) => {
  expect(await calcOvertimeDuration({ ...work('night'), startTime: at(from), endTime: at(to) })).toBe(hours)
})

it.each([
  ['07 05:00', 2, '07 07:00'],
  ['06 22:00', 2, '07 07:00'],
  ['06 18:00', 3, '07 06:00'],
  ['07 05:00', 10, '07 15:00'],
  ['11 20:00', 9, '12 05:00'],
  ['07 05:00', 0, '07 05:00'],
])('overtime from %s over %d hours ends %s', async (from, hours, end) => {
  expect(await calcOvertimeEndTime({ ...work('night'), startTime: at(from), hours })).toBe(at(end))
})

it.each([
  ['07 02:00', ['06 20:00', '07 05:00'], '07 05:00'],
  ['07 07:00', ['07 20:00', '08 05:00'], '07 05:00'],
  ['07 21:00', ['07 20:00', '08 05:00'], '08 05:00'],
])('at %s a leave begins with the shift %j, overtime at %s', (now, shift, end) => {
  vi.useFakeTimers({ now: new Date(`${at(now).replace(' ', 'T')}:00`) })
  const { startTime, endTime } = beginLeave(81, work('night'))
  expect([startTime, endTime]).toEqual(shift.map(at))
  expect(beginOvertime(work('night')).startTime).toBe(at(end))
  vi.useRealTimers()
})

it('takes the end of a night along to the next morning', () => {
  expect(endAfter(at('08 20:00'), at('07 05:00'), work('night'))).toBe(at('09 05:00'))
})
