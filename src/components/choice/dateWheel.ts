import type { Dayjs } from 'dayjs'
import type { Numeric } from '@/common/answers'
import { m } from '@/common/m'

/** The steps between the times that can be picked. */
export interface IntervalParams {
  hourInterval?: Numeric
  minuteInterval?: Numeric
  secondInterval?: Numeric
}

const YEARS_BACK = 80
const YEARS_AHEAD = 30

const units = [
  { unit: 'year', sign: 'YY', suffix: '年' },
  { unit: 'month', sign: 'M', suffix: '月' },
  { unit: 'date', sign: 'D', suffix: '日' },
  { unit: 'hour', sign: 'H', suffix: '时', interval: 'hourInterval' },
  { unit: 'minute', sign: 'm', suffix: '分', interval: 'minuteInterval' },
  { unit: 'second', sign: 's', suffix: '秒', interval: 'secondInterval' },
] as const

/** The units that a format writes, each of which gets a column. */
const unitsOf = (format: string) => units.filter(({ sign }) => format.includes(sign))

type Unit = (typeof units)[number]

/** A day that the new month doesn't have becomes its last one. */
const withUnit = (date: Dayjs, { unit }: Unit, value: number) =>
  date.set(unit, unit === 'date' ? Math.min(value, date.daysInMonth()) : value - (unit === 'month' ? 1 : 0))

export const dateOf = (format: string, values: readonly number[], rest: Dayjs) =>
  unitsOf(format).reduce((date, unit, index) => withUnit(date, unit, values[index]!), rest)

export const valuesOf = (format: string, date: Dayjs, steps: IntervalParams) => unitsOf(format).map(unit => {
  const value = date.get(unit.unit) + (unit.unit === 'month' ? 1 : 0)
  return value - ('interval' in unit ? value % stepOf(steps[unit.interval]) : 0)
})

const stepOf = (interval?: Numeric) => Number(interval) || 1

const range = (from: number, to: number, step = 1) =>
  Array.from({ length: Math.floor((to - from) / step) + 1 }, (_, index) => from + index * step)

export function columnsOf(format: string, date: Dayjs, steps: IntervalParams) {
  const thisYear = m().year()
  const choices = {
    year: () => range(Math.min(date.year(), thisYear - YEARS_BACK), Math.max(date.year(), thisYear + YEARS_AHEAD)),
    month: () => range(1, 12),
    date: () => range(1, date.daysInMonth()),
    hour: () => range(0, 23, stepOf(steps.hourInterval)),
    minute: () => range(0, 59, stepOf(steps.minuteInterval)),
    second: () => range(0, 59, stepOf(steps.secondInterval)),
  }
  return unitsOf(format).map(({ unit, suffix }) =>
    choices[unit]().map(value => ({ value, text: `${String(value).padStart(2, '0')}${suffix}` })))
}
