import { today } from '@/common/format'
import { m } from '@/common/m'

export interface CalendarDay {
  /** 0 for a blank cell. */
  day: number
  date?: string
  isToday?: boolean
  isActive?: boolean
  hasSign?: boolean
}

export interface MonthCell {
  month: number
  label: string
  date: string
  isActive: boolean
  isCurrentMonth: boolean
}

const DAY = 'YYYY-MM-DD'
export const thisMonth = () => m().format('YYYY-MM')
/** Days since Monday. */
const sinceMonday = (day: ReturnType<typeof m>) => (day.day() + 6) % 7

/** The month of a date, or only its week. */
export function calendarDays(date: string, isWhole: boolean, signed: readonly string[]): CalendarDay[] {
  const cell = (day: ReturnType<typeof m>): CalendarDay => {
    const text = day.format(DAY)
    return { day: day.date(), date: text, isToday: text === today(), isActive: text === date, hasSign: signed.includes(text) }
  }
  if (!isWhole) {
    const shown = m(date.length === 10 ? date : today())
    const monday = shown.subtract(sinceMonday(shown), 'day')
    return Array.from({ length: 7 }, (_, index) => cell(monday.add(index, 'day')))
  }
  const first = m(`${date.slice(0, 7)}-01`)
  return [
    ...Array.from({ length: sinceMonday(first) }, () => ({ day: 0 })),
    ...Array.from({ length: first.daysInMonth() }, (_, index) => cell(first.add(index, 'day'))),
  ]
}

export const monthCells = (date: string): MonthCell[] => Array.from({ length: 12 }, (_, index) => {
  const month = `${date.slice(0, 4)}-${String(index + 1).padStart(2, '0')}`
  const label = `${index + 1}月`
  return { month: index + 1, label, date: month, isActive: month === date.slice(0, 7), isCurrentMonth: month === thisMonth() }
})

/** The same day of another month, or its last one. */
export function inMonth(date: string, month: string) {
  const day = Math.min(Number(date.slice(8)) || 1, m(`${month}-01`).daysInMonth())
  return `${month}-${String(day).padStart(2, '0')}`
}

export const monthLabel = (date: string) => `${Number(date.slice(0, 4))}年${Number(date.slice(5, 7))}月`
