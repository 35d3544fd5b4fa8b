import type { Numeric } from '@/common/answers'
import { fetchHolidayOptions, workdayTest, type HolidayOptions } from './holidays'
import { clock, DAY, dayOf, minuteOf, momentOf, overlap, rounded, timeText } from './moments'
import { asDayShift, fromDayShift } from './nightShift'

export { fetchHolidayOptions } from './holidays'

/** How somebody works. Times of day are texts like "09:00". */
export interface WorkScheme {
  workStartTime?: string
  workEndTime?: string
  restStartTime?: string
  restEndTime?: string
  /** The hours of a full day. */
  workSystem?: number
  /** 1 Monday to 7 Sunday. */
  workdays?: number[]
  /** No fixed hours. */
  isFreeShift?: boolean
}

/** What is worked out: times are "YYYY-MM-DD HH:mm". */
export interface LeaveTimeOptions extends WorkScheme, Partial<HolidayOptions> {
  startTime?: string
  endTime?: string
  days?: Numeric
  hours?: Numeric
  /** The most that one day counts, in hours; 0 for no limit. */
  maxDailyHours?: number
}

const EVERY_DAY = [1, 2, 3, 4, 5, 6, 7]
const WORKING_WEEK = [1, 2, 3, 4, 5]
const SEARCHED_DAYS = 366

/** The options in minutes, with what they leave out. */
function readScheme(options: LeaveTimeOptions) {
  const {
    workStartTime = '00:00', workEndTime = '23:59', restStartTime, restEndTime, workdays = WORKING_WEEK,
    excludeHolidays = [], includeWorkdays = [], maxDailyHours = 0,
  } = options
  const [workStart, workEnd, restStart, restEnd] =
    [workStartTime, workEndTime, restStartTime || '12:00', restEndTime || '12:00'].map(clock) as [number, number, number, number]
  const system = Number(options.workSystem) || 8
  const hasRest = overlap(workStart, workEnd, restStart, restEnd) > 0
  const isWorkday = workdayTest({ workdays, excludeHolidays, includeWorkdays })

  /** The working minutes between two minutes of a working day. */
  const between = (from: number, to: number) => {
    const work = overlap(from, to, workStart, workEnd)
    const rest = work && hasRest ? overlap(Math.max(from, workStart), Math.min(to, workEnd), restStart, restEnd) : 0
    return maxDailyHours > 0 ? Math.min(work - rest, maxDailyHours * 60) : work - rest
  }

  return {
    workStart, workEnd, restStart, restEnd, hasRest, system, isWorkday, between,
    isInRest: (minute: number) => minute >= restStart && minute <= restEnd,
    /** When the first working day from this one on begins; NaN when there is none within a year. */
    nextStart(day: number) {
      const last = day + SEARCHED_DAYS
      while (day < last && !isWorkday(day)) day++
      return day < last ? day * DAY + workStart : NaN
    },
  }
}

/** Without fixed hours a day counts from midnight, up to the hours of a full one. */
function fixed(options: LeaveTimeOptions): LeaveTimeOptions {
  if (!options.isFreeShift) return options
  const hasRest = options.restStartTime && options.restEndTime
  return {
    ...options,
    workStartTime: '00:00',
    workEndTime: '24:00',
    ...(!hasRest && { restStartTime: '12:00', restEndTime: '12:00' }),
    maxDailyHours: Number(options.workSystem) || 8,
    isFreeShift: false,
  }
}

/** A morning, an afternoon, or half of the day, in minutes. */
function halfDay({ workStart, workEnd, restStart, restEnd, hasRest, isInRest }: ReturnType<typeof readScheme>, start: number) {
  if (hasRest && start <= workStart) return restStart - workStart
  if (hasRest && isInRest(start)) return workEnd - restEnd
  return Math.round((workEnd - workStart) / 2)
}

export function calcLeaveTotalHours(given: LeaveTimeOptions) {
  const options = asDayShift(given)
  const [days, hours] = [Number(options.days) || 0, Number(options.hours) || 0]
  const scheme = readScheme(options)
  if (options.isFreeShift) return days * scheme.system + hours

  const whole = Math.floor(days) * scheme.system + hours
  const fraction = rounded(days - Math.floor(days))
  if (fraction < 0.5) return whole + fraction * scheme.system
  const start = minuteOf(momentOf(options.startTime))
  const isHalfOfDay = start <= scheme.workStart || scheme.isInRest(start)
  return whole + (isHalfOfDay ? halfDay(scheme, start) / 60 : scheme.system / 2)
}

function durationOf(given: LeaveTimeOptions) {
  const options = fixed(given)
  const [start, end] = [momentOf(options.startTime), momentOf(options.endTime)]
  if (!(start < end)) return 0
  const { isWorkday, between, system } = readScheme(options)
  const [first, last] = [dayOf(start), dayOf(end)]
  const partly = (day: number, from: number, to: number) => (isWorkday(day) ? between(from, to) / 60 : 0)
  if (first === last) return partly(first, minuteOf(start), minuteOf(end))

  let hours = partly(first, minuteOf(start), DAY) + partly(last, 0, minuteOf(end))
  for (let day = first + 1; day < last; day++) if (isWorkday(day)) hours += system
  return hours
}

function displayDaysOf(options: LeaveTimeOptions) {
  const scheme = readScheme(options)
  const { workStart, workEnd, restStart, system, isWorkday, isInRest, between, nextStart } = scheme
  if (options.isFreeShift) return rounded(durationOf(options) / system)
  const end = momentOf(options.endTime)
  let cursor = momentOf(options.startTime)
  let days = 0
  while (cursor < end) {
    const day = dayOf(cursor)
    const minute = minuteOf(cursor)
    const from = Math.max(minute, workStart)
    const to = Math.min(end - day * DAY, workEnd)
    if (isWorkday(day) && to > from) {
      const isFromStart = minute <= workStart
      // First, since a short shift may end where others rest.
      if (isFromStart && to === workEnd) days += 1
      else if (isFromStart && to === restStart) days += 0.5
      else if (isInRest(minute) && to === workEnd) days += 0.5
      else days += between(from, to) / 60 / system
      if (to !== workEnd) break
    }
    cursor = nextStart(day + 1)
  }
  return rounded(days)
}

function endOf(given: LeaveTimeOptions) {
  const start = momentOf(given.startTime)
  if (Number.isNaN(start)) return ''
  const total = calcLeaveTotalHours(given)
  if (!(total > 0)) return timeText(start)
  const scheme = readScheme(fixed(given))
  const { workStart, workEnd, isWorkday, between, nextStart } = scheme
  // Days without working time never fill a leave.
  if (!between(workStart, workEnd)) return ''

  let left = Math.round(total * 60)
  let cursor = start
  const [day, minute] = [dayOf(start), minuteOf(start)]
  if (!isWorkday(day)) cursor = nextStart(day)
  else if (minute < workStart) cursor = day * DAY + workStart
  else if (minute >= workEnd) cursor = nextStart(day + 1)

  while (left > 0 && !Number.isNaN(cursor)) {
    const today = dayOf(cursor)
    const room = isWorkday(today) ? Math.round(between(minuteOf(cursor), workEnd)) : 0
    if (left <= room) return timeText(walk(scheme, cursor, left))
    left -= room
    cursor = nextStart(today + 1)
  }
  return timeText(cursor)
}

/** The end of so many working minutes within a day. */
function walk({ restStart, restEnd, workEnd, hasRest }: ReturnType<typeof readScheme>, cursor: number, minutes: number) {
  const midnight = dayOf(cursor) * DAY
  let minute = minuteOf(cursor)
  if (hasRest && minute < restStart) {
    const room = Math.min(restStart, workEnd) - minute
    if (minutes <= room) return cursor + minutes
    minutes -= room
    minute = restEnd
  } else if (hasRest && minute < restEnd) minute = restEnd
  return minute + minutes <= workEnd ? midnight + minute + minutes : NaN
}

async function withHolidays(given: LeaveTimeOptions): Promise<LeaveTimeOptions> {
  const options = asDayShift(given)
  return { ...options, ...await fetchHolidayOptions(options.startTime, options.endTime, options.days) }
}

/** The leave between two times, in hours. */
export const calcLeaveDuration = async (options: LeaveTimeOptions) => durationOf(await withHolidays(options))

/** The leave in the days that people read: a morning and an afternoon are half a day each, however long. */
export const calcLeaveDisplayDays = async (options: LeaveTimeOptions) => displayDaysOf(await withHolidays(options))

/** When a leave of so many days and hours ends; empty when it never does. */
export const calcLeaveEndTime = async (options: LeaveTimeOptions) => fromDayShift(endOf(await withHolidays(options)), options)

/** Whether days lie between that aren't worked anyway. */
export async function hasExcludedNonWorkDuration(given: LeaveTimeOptions) {
  const options = await withHolidays(given)
  const inAll = durationOf({ ...options, workdays: EVERY_DAY, excludeHolidays: [], includeWorkdays: [] })
  return inAll - durationOf(options) > 0.01
}

/** A leave between two times as days and hours: as few hours as possible. */
export async function calcLeaveDaysAndHours(given: LeaveTimeOptions) {
  const options = await withHolidays(given)
  const totalHours = durationOf(options)
  if (!(totalHours > 0)) return { days: 0, hours: 0, totalHours: 0 }
  const { system } = readScheme(options)
  const matches: { days: number; hours: number }[] = []
  for (let days = 0; days <= Math.ceil(totalHours / (system / 2)) + 1; days += 0.5) {
    for (let hours = 0; hours < system; hours += 0.5) {
      if (Math.abs(calcLeaveTotalHours({ ...options, days, hours }) - totalHours) < 0.02) matches.push({ days, hours })
    }
  }
  const isWhole = ({ days }: { days: number }) => Number(days % 1 === 0)
  const [best] = matches.sort((a, b) => a.hours - b.hours || isWhole(a) - isWhole(b) || a.days - b.days)
  return { ...(best ?? { days: rounded(totalHours / system), hours: 0 }), totalHours }
}
