import { formatCalendarDate } from '@/common/format'
import { m } from '@/common/m'

/** The hours of team sign-in, worked out on whole minutes: everybody finds the same everywhere. */

const MOST = 1440
const DAY_MINUTES = 600

/** Between two full times; a stretch counts for at most a day. */
export function minutesOf(start: string, end: string) {
  const minutes = Math.round(m(end).diff(m(start)) / 60000)
  return start && end && Number.isFinite(minutes) ? Math.min(minutes, MOST) : 0
}

/** 100 minutes are "1.7". */
export const hoursText = (minutes: number) => (Math.round(minutes / 6) / 10).toFixed(1)

/** Ten hours make a day: 500 minutes are 0.83. */
export const workDaysOf = (minutes: number) => (minutes > 0 ? Math.round(minutes * 100 / DAY_MINUTES) / 100 : 0)

/** "HH:mm" of a full time; a time alone stays as it is. */
export const shortTime = (time?: string | null) => (time?.includes(' ') ? time.split(' ')[1]!.slice(0, 5) : time ?? '')

/** A full time; its day stands beside it unless that is today. */
export const momentText = (time?: string) => (time?.includes(' ') ? formatCalendarDate(time).replace('今天 ', '') : time ?? '')

/** Whoever seems to have worked longer has forgotten to sign out. */
export const LONGEST_SHIFT = 960

/** One stretch of work as it is corrected: times of its day, the end maybe of the next. */
export interface SegmentTimes {
  siged_time: string
  /** Empty while the work lasts. */
  end_time: string
  end_next_day: 0 | 1
}

const minuteOfDay = (time: string) => {
  const [, hours, minutes] = /^(\d{1,2}):(\d{1,2})$/.exec(time) ?? []
  return hours ? Number(hours) * 60 + Number(minutes) : NaN
}

/** Nobody ends at an earlier hour than they began, unless it is the morning after. */
export const endsNextDay = ({ siged_time, end_time }: SegmentTimes) => (minuteOfDay(end_time) < minuteOfDay(siged_time) ? 1 : 0)

const tooShort = '签退时间必须晚于签到时间'
const tooLong = '单段时长不能超过 24 小时'

/** How long a stretch lasts, or what is wrong with it; what still lasts counts for nothing. */
export function segMinutes({ siged_time, end_time, end_next_day }: SegmentTimes): number | string {
  if (!siged_time) return '签到时间格式不正确'
  if (!end_time) return 0
  const minutes = minuteOfDay(end_time) - minuteOfDay(siged_time) + (end_next_day ? MOST : 0)
  if (Number.isNaN(minutes)) return '时间格式不正确'
  return minutes <= 0 ? tooShort : minutes > MOST ? tooLong : minutes
}

/** The first fault of full times, by their place in the day. */
export function spanFault(spans: readonly { siged_time: string; end_time: string }[]) {
  for (const [index, { siged_time, end_time }] of spans.entries()) {
    if (!end_time) continue
    const minutes = Math.round(m(end_time).diff(m(siged_time)) / 60000) || 0
    if (minutes <= 0) return `第${index + 1}段：签退必须晚于签到`
    if (minutes > MOST) return `第${index + 1}段：单段不能超过 24 小时`
  }
  return undefined
}
