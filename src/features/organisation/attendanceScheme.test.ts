import { expect, it } from 'vitest'
import { readForm, schemePayload, schemeProblem, shiftHours, type AttendanceScheme, type SchemeForm } from './attendanceScheme'
import { calcWorkHours, formatDurationText, getTimeValidateError } from './WorkHoursMath'

const times = (starttime = '', endtime = '', reststarttime = '', restendtime = '') => ({ starttime, endtime, reststarttime, restendtime })

it.each([
  [times('09:00', '18:00', '12:00', '13:30'), 7.5, ''],
  [times('08:00', '17:20'), 9.33, ''],
  [times('08:00:30', '17:00:00', '12:00'), 9, ''],
  [times('8:00', '17:00'), null, ''],
  [times('09:00', '09:00'), 0, '上班时间必须早于下班时间'],
  [times('09:00', '18:00', '13:00', '12:00'), 10, '休息开始时间必须早于结束时间'],
  [times('', '', '12:00', '13:00'), null, '请先设置上班和下班时间'],
  [times('', '', '12:00'), null, ''],
  [times('09:00', '12:30', '12:00', '13:00'), 2.5, '休息时间需在上班时间内'],
])('reckons and judges the times %o', (shift, hours, problem) => {
  expect(calcWorkHours(shift)).toBe(hours)
  expect(getTimeValidateError(shift)).toBe(problem)
})

it('writes limits as people say them', () => {
  expect(['00:30', '01:00', '02:05', '00:00', ''].map(formatDurationText)).toEqual(['30分钟', '1小时', '2小时5分钟', '', ''])
})

/** A scheme that was loaded and then changed. */
function edit(stored: AttendanceScheme, changes: Partial<SchemeForm> = {}) {
  const loaded = readForm(stored)
  return { form: { ...loaded, ...changes }, loaded, isOwn: true }
}

const dayShift: AttendanceScheme = {
  worktype: 0, hour: '8.00', days: [1, 2, 3], auto_holiday: 1, ...times('08:30:00', '17:30:00', '12:00:00', '13:00:00'),
  late_time: 15, absent_time: '1.5', no_sign_out_notify: null, notify_time: null,
}

it('saves what it has loaded, and the defaults of what was never set', () => {
  expect(schemePayload(edit(dayShift))).toEqual({
    worktype: 0, hour: 8, days: [1, 2, 3], auto_holiday: 1, ...times('08:30', '17:30', '12:00', '13:00'),
    late_time: 15, absent_time: 1.5, no_sign_out_notify: 1, notify_time: '21:00',
  })
  expect(schemePayload(edit({ ...dayShift, worktype: 2, late_time: '' }, { absent_time: '00:00' })))
    .toMatchObject({ worktype: 2, late_time: '', absent_time: 0 })
  expect(schemePayload(edit({}))).toMatchObject({ hour: null, ...times(), late_time: '', absent_time: '' })
})

it('asks for the hours of a free shift, which knows no holidays', () => {
  expect(['', '0', '-1'].map(hour => schemeProblem(edit(dayShift, { worktype: 1, hour }))))
    .toEqual(Array(3).fill('请填写大于0的工日折算小时'))
  const free = edit(dayShift, { worktype: 1, hour: '9.5' })
  expect(schemeProblem(free)).toBe('')
  expect(schemePayload(free)).toMatchObject({ hour: 9.5, auto_holiday: 0, starttime: '08:30' })
})

it('keeps a night shift that was set elsewhere, but sets none', () => {
  const nightShift = { ...dayShift, hour: 9, ...times('20:00:00', '06:00:00', '00:00:00', '01:00:00') }
  const untouched = edit(nightShift, { late_time: '00:30' })
  expect(schemeProblem(untouched)).toBe('')
  expect(schemePayload(untouched)).toMatchObject({ ...times('20:00', '06:00', '00:00', '01:00'), hour: 9, late_time: 30 })
  expect(schemeProblem(edit(nightShift, { endtime: '05:00' }))).toBe('上班时间必须早于下班时间')
  expect(shiftHours(edit(nightShift, times('08:00', '17:00')))).toBe(9)
})
