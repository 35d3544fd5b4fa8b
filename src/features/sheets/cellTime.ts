import type { Dayjs } from 'dayjs'
import { m } from '@/common/m'
import { dateOf, valuesOf } from '@/components/choice/dateWheel'
import { plainNumber } from '@/kit/plainNumbers'
import type { Cell, CellLink, CellValues } from './cell'

type Units = Cell['timeUnits']

/** How a cell writes each part of a time, and how people type it, the year in front of the others. */
const parts = {
  year: { format: 'YYYY年', typed: [/(\d{4})年/, /^(\d{4})-/] },
  month: { format: 'MM月', typed: [/(\d{1,2})月/, /^\d{4}-(\d{1,2})/] },
  day: { format: 'DD日', typed: [/(\d{1,2})日/, /^\d{4}-\d{1,2}-(\d{1,2})/] },
  hour: { format: 'HH点', typed: [/(\d{1,2})[时点]/, /\s(\d{1,2}):/] },
  minute: { format: 'mm分', typed: [/(\d{1,2})分/, /:(\d{1,2})(?=:|$)/] },
  second: { format: 'ss秒', typed: [/(\d{1,2})秒/, /:(\d{1,2})$/] },
}

const write = (units: Units, written: Units) => written.filter(unit => units.includes(unit)).map(unit => parts[unit].format).join('')

/** Date and time are always parted by a space, also when one of them is missing. */
export const formatOf = (units: Units) => `${write(units, ['year', 'month', 'day'])} ${write(units, ['hour', 'minute', 'second'])}`

/** The time that a text tells, with what it doesn't have to tell as it is now. Nothing while a part is missing or wrong. */
export function timeIn(typed: string, units: Units): Dayjs | undefined {
  const text = plainNumber(typed)
  const found = units.map(unit => parts[unit].typed.map(pattern => pattern.exec(text)?.[1]).find(Boolean))
  if (!units.length || found.includes(undefined)) return undefined
  const [format, numbers] = [formatOf(units), found.map(Number)]
  const time = dateOf(format, numbers, m())
  return String(valuesOf(format, time, {})) === String(numbers) ? time : undefined
}

/** What a time sets in other cells, by the key of their sheet. */
export function timesAfter(time: Dayjs, { links, timeUnits }: Pick<Cell, 'links' | 'timeUnits'>) {
  const sheets: Record<string, CellValues> = {}
  for (const link of links) (sheets[link.parent ?? ''] ??= {})[link.field] = later(time, link).format(formatOf(timeUnits))
  return sheets
}

const later = (time: Dayjs, { incr_time, incr_time_type }: CellLink) =>
  time.add(Number(incr_time) || 0, incr_time_type as 'day' | undefined)
