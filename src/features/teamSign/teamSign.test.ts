import { beforeEach, expect, test, vi } from 'vitest'
import { BASE_URL } from '@/config'
import { nodeLabel, personText } from './attendance'
import { calendarDays, inMonth, monthCells } from './calendar'
import { correctCalc, correctChanged, correctionOf, correctNote } from './correction'
import { endTimes, fixSegments, rowOf } from './endWork'
import { correctPreview, dateText, groupRows, hoursLabel, signatureOf } from './workerSheet'
import { hoursText, minutesOf, segMinutes, shortTime, spanFault, workDaysOf, type SegmentTimes } from './workTime'

beforeEach(() => { vi.useFakeTimers({ now: new Date(2026, 2, 12, 9) }) })

test.each([[90, '1.5'], [100, '1.7'], [0, '0.0']])('%i minutes are %s hours', (minutes, text) => expect(hoursText(minutes)).toBe(text))
test.each([[500, 0.83], [900, 1.5], [-5, 0], [63, 0.11]])('%i minutes are %d days', (minutes, days) =>
  expect(workDaysOf(minutes)).toBe(days))

test('a stretch counts for a day at most, and over midnight too', () => {
  expect(minutesOf('2026-03-11 22:00:00', '2026-03-12 06:00:30')).toBe(481)
  expect(minutesOf('2026-03-01 22:00:00', '2026-03-12 06:00:00')).toBe(1440)
  expect(minutesOf('', '2026-03-12 06:00:00')).toBe(0)
  expect([shortTime('2026-03-12 06:05:00'), shortTime('06:05'), shortTime(null)]).toEqual(['06:05', '06:05', ''])
})

const times = (siged_time: string, end_time: string, end_next_day: 0 | 1 = 0): SegmentTimes => ({ siged_time, end_time, end_next_day })
test.each([
  [times('22:00', '06:00', 1), 480, '8.0h ≈ 0.8 工日'],
  [times('22:00', '06:00'), '签退时间必须晚于签到时间', '签退时间必须晚于签到时间'],
  [times('08:00', '09:00', 1), '单段时长不能超过 24 小时', '单段时长不能超过 24 小时'],
  [times('08:00', ''), 0, '在岗中（不计工时）'],
  [times('8点', '09:00'), '时间格式不正确', '时间格式不正确'],
])('%o lasts %s', (segment, minutes, preview) => {
  expect(segMinutes(segment)).toBe(minutes)
  expect(correctPreview(segment)).toBe(preview)
})

const shift = { signed_id: 2, date: '2026-03-11', siged_time: '20:00', end_time: '', in_shift: 1, can_correct: 1 }
test('a leader corrects their own part of a day', () => {
  const day = [
    { signed_id: '1', date: '2026-03-12', siged_time: '08:00', end_time: '18:00', can_correct: '1' },
    shift,
    { signed_id: 3, date: '2026-03-12', can_correct: 0 },
    { signed_id: 4, date: '2026-03-10', can_correct: 1 },
  ]
  const correction = correctionOf('2026-03-12', day)
  expect(correction.rows.map(({ signed_id }) => signed_id)).toEqual([1, 2])
  expect(correctCalc(correction)).toBe(1)
  expect(correctNote(correction)).toBe('含 1 段在班中，不计工时；含 1 段归属其它日期，按该段自己的日期保存；另有 1 段不归你校正，未计入')
  const changed = correction.rows.map(row => ({ ...row, ...(row.signed_id === 2 && { end_time: '05:00', end_next_day: 1 as const }) }))
  expect(correctChanged(changed, correction.rows)).toEqual([
    { signed_id: 2, siged_date: '2026-03-11', siged_time: '20:00', end_time: '05:00', end_next_day: 1 },
  ])
})

test('the times of a day are mended over the end of a month', () => {
  const rows = [{ signed_id: 1, date: '2026-02-28', siged_time: '22:00', end_time: '06:00', is_next_day: 1 }, shift]
  const mended = fixSegments(rows, '2026-03-12 09:00:00', {})
  expect(mended).toEqual([
    { signed_id: 1, siged_time: '2026-02-28 22:00:00', end_time: '2026-03-01 06:00:00' },
    { signed_id: 2, siged_time: '2026-03-11 20:00:00', end_time: '2026-03-12 09:00:00' },
  ])
  const end_time = '2026-03-11 21:00:00'
  expect(fixSegments(rows, '', { 2: { siged_time: '2026-03-11 20:00:00', end_time } })[1]).toMatchObject({ end_time })
  expect(spanFault(mended)).toBeUndefined()
  expect(spanFault([{ siged_time: end_time, end_time: '' }, { siged_time: end_time, end_time }])).toBe('第2段：签退必须晚于签到')
})

test('what the leader has checked is what gets saved', () => {
  const row = rowOf({ signed_id: '7', siged_time: '2026-03-11 07:56:43' }, '2026-03-11 18:05:00')
  // The sheet shows 07:56 and counts from there.
  expect(hoursText(minutesOf(row.siged_time, row.end_time))).toBe('10.2')
  expect(endTimes([row], '2026-03-11 18:05:00')).toEqual({})
  expect(endTimes([row], '2026-03-12 06:30:00')).toEqual({ 7: '2026-03-11 18:05:00' })
})

test('the calendar begins on Mondays', () => {
  const whole = calendarDays('2026-03-12', true, ['2026-03-02'])
  expect(whole.filter(({ day }) => !day)).toHaveLength(6)
  expect(whole[7]).toMatchObject({ date: '2026-03-02', hasSign: true, isActive: false })
  expect(calendarDays('2026-03-01', false, []).map(({ day }) => day)).toEqual([23, 24, 25, 26, 27, 28, 1])
  expect([inMonth('2026-03-31', '2024-02'), inMonth('2026-03-31', '2026-02'), inMonth('2026-03', '2026-02')])
    .toEqual(['2024-02-29', '2026-02-28', '2026-02-01'])
  expect(monthCells('2026-05')[2]).toMatchObject({ label: '3月', isCurrentMonth: true, isActive: false })
})

test('a sheet keeps together what was worked at one place in a row', () => {
  const row = (signed_id: number, address: string, more = {}) => ({ signed_id, date: '2026-03-12', address, ...more })
  const [day] = groupRows([row(1, 'A'), row(2, 'A'), row(3, 'B', { day_total_minutes_text: '8.5h' }), row(4, 'A')])
  expect(day!.places.map(({ segments }) => segments.length)).toEqual([2, 1, 1])
  expect(day).toMatchObject({ total: '8.5小时', workDays: '0' })
  expect([hoursLabel('约8h'), dateText('2026-02-28', '2026-03-01'), dateText('2026-03-05', '2026-03')]).toEqual(['约8h', '2/28', '5'])
})

test.each([
  ['//files/a.png', `${BASE_URL}/files/a.png`],
  ['files/a.png', `${BASE_URL}/files/a.png`],
  ['https://pictures.example/a.png', 'https://pictures.example/a.png'],
])('the signature %s lies at %s', (signature_url, address) => expect(signatureOf({ signed_id: 1, signature_url })).toBe(address))

test('rows and filters say what they mean', () => {
  const view = { scope: 'team', mode: 'month', nodeId: 0, projectId: 0 } as const
  expect(personText({ in_shift: 1, work_days: 3 }, view, '')).toBe('在岗中')
  expect(personText({}, { ...view, scope: 'mine' }, '')).toBe('出勤0天 · 总工日0')
  const nodes = [{ node_id: 1, pid: 0, name: '一组', path: '木工班/一组' }, { node_id: 2, pid: 0, name: '一组' }, { node_id: 3, pid: 0, name: '二组' }]
  expect([nodeLabel(1, nodes), nodeLabel(3, nodes), nodeLabel(0, nodes)]).toEqual(['一组（木工班/一组）', '二组', '筛选'])
})
