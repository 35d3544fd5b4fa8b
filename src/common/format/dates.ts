import type { ConfigType } from 'dayjs'
import type { Numeric } from '../answers'
import { m } from '../m'

const NEAR_DAYS = new Map([[-2, '前天'], [-1, '昨天'], [0, '今天'], [1, '明天']])

/** The short date of lists. What counts is the day in the calendar, not how many hours lie between. */
export function formatCalendarDate(date: ConfigType) {
  if (!date) return ''
  const distance = m(date).startOf('day').diff(m().startOf('day'), 'day')
  const day = NEAR_DAYS.get(distance) ?? m(date).format(Math.abs(distance) < 7 ? 'MM-DD' : 'YYYY-MM-DD')
  return `${day} ${m(date).format('HH:mm')}`
}

/** A time to the minute. */
export const minuteText = (time?: string | null, missing = '--') =>
  (time && m(time).isValid() ? m(time).format('YYYY-MM-DD HH:mm') : missing)

export const today = () => m().format('YYYY-MM-DD')

/** A day on paper: 2024.05.01. */
export const dottedDay = (time?: string | null) => time?.slice(0, 10).replace(/-/g, '.') || '-'

/** "2天4小时", without what is 0. */
export const spanText = (days?: Numeric | null, hours?: Numeric | null, unit = '天') =>
  [Number(days) && `${days}${unit}`, Number(hours) && `${hours}小时`].filter(Boolean).join('')

/** 1.50 is "1.5小时". */
export const hoursText = (hours?: Numeric | null) =>
  `${hours === undefined || hours === null ? '--' : Number(Number(hours).toFixed(2))}小时`
