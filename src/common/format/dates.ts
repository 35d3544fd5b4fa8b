import type { ConfigType } from 'dayjs'
import { m } from '../m'

const NEAR_DAYS = new Map([[-2, '前天'], [-1, '昨天'], [0, '今天'], [1, '明天']])

/** The short date of lists. What counts is the day in the calendar, not how many hours lie between. */
export function formatCalendarDate(date: ConfigType) {
  if (!date) return ''
  const distance = m(date).startOf('day').diff(m().startOf('day'), 'day')
  const day = NEAR_DAYS.get(distance) ?? m(date).format(Math.abs(distance) < 7 ? 'MM-DD' : 'YYYY-MM-DD')
  return `${day} ${m(date).format('HH:mm')}`
}
