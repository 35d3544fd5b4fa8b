import { fetchHolidayOptions, workdayTest } from './holidays'
import type { LeaveTimeOptions } from './LeaveTimeCalculator'
import { clock, DAY, dayOf, minuteOf, momentOf, overlap, timeText } from './moments'
import { asDayShift, fromDayShift, isNightShift } from './nightShift'

export type OvertimeOptions = LeaveTimeOptions

const MOST_STEPS = 500
const WORKING_WEEK = [1, 2, 3, 4, 5]

async function readScheme(given: OvertimeOptions) {
  const options = asDayShift(given)
  const days = options.days ?? Math.ceil((Number(options.hours) || 0) / 8)
  const holidays = await fetchHolidayOptions(options.startTime, options.endTime, days)
  const {
    workStartTime = '00:00', workEndTime = '23:59', restStartTime = '', restEndTime = '', workdays = WORKING_WEEK, isFreeShift,
  } = options
  const [restStart, restEnd] = [clock(restStartTime), clock(restEndTime)]
  return {
    start: momentOf(options.startTime),
    end: momentOf(options.endTime),
    workStart: clock(workStartTime),
    workEnd: clock(workEndTime),
    restStart,
    restEnd,
    hasRest: restEnd > restStart,
    isFree: Boolean(isFreeShift),
    isWorkday: workdayTest({ workdays, ...holidays }),
    /** Beside fixed hours by day the last minute before midnight doesn't count. */
    dayEnd: isFreeShift || isNightShift(given) ? DAY : DAY - 1,
  }
}

type Scheme = Awaited<ReturnType<typeof readScheme>>

/** The overtime between two times, in hours: beside the fixed hours, or all but the rest. */
export async function calcOvertimeDuration(options: OvertimeOptions) {
  const scheme = await readScheme(options)
  const { start, end } = scheme
  if (!(start < end)) return 0
  let minutes = 0
  for (let day = dayOf(start); day <= dayOf(end); day++) {
    const midnight = day * DAY
    minutes += minutesOn(scheme, day, Math.max(start - midnight, 0), Math.min(end - midnight, scheme.dayEnd))
  }
  return minutes / 60
}

function minutesOn({ workStart, workEnd, restStart, restEnd, hasRest, isFree, isWorkday }: Scheme, day: number, from: number, to: number) {
  if (to <= from) return 0
  if (!isWorkday(day)) return to - from
  if (isFree) return to - from - (hasRest ? overlap(from, to, restStart, restEnd) : 0)
  return Math.max(0, Math.min(to, workStart) - from) + Math.max(0, to - Math.max(from, workEnd))
}

/** When so many hours of overtime are worked; empty without a start. */
export async function calcOvertimeEndTime(options: OvertimeOptions) {
  const scheme = await readScheme(options)
  return fromDayShift(timeText(endOf(scheme, Math.round((Number(options.hours) || 0) * 60))), options)
}

function endOf(scheme: Scheme, minutes: number) {
  let left = minutes
  let cursor = scheme.start
  for (let step = 0; step < MOST_STEPS && left > 0 && !Number.isNaN(cursor); step++) {
    const { from, to, next } = stretchAt(scheme, cursor)
    const room = Math.max(0, to - from)
    if (left <= room) return from + left
    left -= room
    cursor = next
  }
  return cursor
}

/** Where overtime goes on from a moment: until when, and where after that. */
function stretchAt({ workStart, workEnd, restStart, restEnd, hasRest, isFree, isWorkday, dayEnd }: Scheme, cursor: number) {
  const midnight = dayOf(cursor) * DAY
  const minute = minuteOf(cursor)
  const [breakStart, breakEnd, hasBreak] = isFree ? [restStart, restEnd, hasRest] : [workStart, workEnd, true]
  if (isWorkday(dayOf(cursor)) && hasBreak) {
    if (minute < breakStart) return { from: cursor, to: midnight + breakStart, next: midnight + breakEnd }
    if (minute < breakEnd) return { from: midnight + breakEnd, to: midnight + dayEnd, next: midnight + DAY }
  }
  return { from: cursor, to: midnight + dayEnd, next: midnight + DAY }
}
