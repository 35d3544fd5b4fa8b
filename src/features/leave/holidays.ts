import { defineStore } from 'pinia'
import { listOf, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { storedUser } from '@/features/account/userRecord'
import { dateText, dayOf, momentOf, weekdayOf } from './moments'

/** Dates like "2025-05-01". */
export interface HolidayOptions {
  /** Never worked. */
  excludeHolidays: string[]
  /** Worked in place of others. */
  includeWorkdays: string[]
}

interface HolidayRow {
  DateSet: string
  /** 0 a holiday, 1 a day that is worked in place of another. */
  Type: Numeric
}

const none = (): HolidayOptions => ({ excludeHolidays: [], includeWorkdays: [] })

/** What was asked for last. */
const useCalendar = defineStore('calendar', {
  state: () => ({ key: '', answer: Promise.resolve(none()) }),
})

/** The company's calendar around some days, for whoever follows one. One that doesn't come isn't one without holidays. */
export function fetchHolidayOptions(startTime?: string, endTime?: string, days: Numeric = 0): Promise<HolidayOptions> {
  const { attendance, org_identities_id } = storedUser() ?? {}
  const followsCalendar = Number((attendance as { auto_holiday?: unknown } | undefined)?.auto_holiday) === 1
  const start = momentOf(startTime)
  if (!followsCalendar || Number.isNaN(start)) return Promise.resolve(none())

  const first = dayOf(start)
  const last = first + Math.max(90, 3 * Math.ceil(Number(days) || 0) + 30)
  const window = { start_date: dateText(first), end_date: dateText(Math.max(last, dayOf(momentOf(endTime)) || last)) }
  // Each company has a calendar of its own.
  const key = [org_identities_id, window.start_date, window.end_date].join('|')
  const calendar = useCalendar()
  if (calendar.key !== key) {
    const answer = ask(window).catch((reason: unknown) => {
      if (calendar.key === key) calendar.key = ''
      throw reason
    })
    calendar.$patch({ key, answer })
  }
  return calendar.answer
}

async function ask(window: object): Promise<HolidayOptions> {
  const rows = listOf(await api.attendanceHolidayList<HolidayRow[]>(window))
  const ofType = (type: number) => rows.filter(({ Type }) => Number(Type) === type).map(({ DateSet }) => DateSet)
  return { excludeHolidays: ofType(0), includeWorkdays: ofType(1) }
}

/** A holiday stays one, whatever else is said of the day. */
export function workdayTest({ excludeHolidays, includeWorkdays, workdays }: HolidayOptions & { workdays: readonly number[] }) {
  return (day: number) => !excludeHolidays.includes(dateText(day))
    && (includeWorkdays.includes(dateText(day)) || workdays.includes(weekdayOf(day)))
}
