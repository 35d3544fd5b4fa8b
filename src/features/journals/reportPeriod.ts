import type { Id, Numeric } from '@/common/answers'

/** What a report covers, as its form holds it. */
export interface ReportPeriod {
  type: number | ''
  /** "2026" */
  year: string
  /** "05" */
  month: string
  /** Which part of the month or year, counted from 1. */
  cyclenumber: number | ''
  starttime: string
  endtime: string
}

interface Cycle {
  /** Its year alone isn't enough. */
  hasMonth?: true
  /** It covers all of its month or year. */
  isWhole?: true
  /** What its parts are called, or in what they are counted. */
  names?: readonly string[]
  unit?: string
}

const cycles: Partial<Record<string, Cycle>> = {
  1: { hasMonth: true, unit: '周' },
  2: { hasMonth: true, names: ['上旬', '中旬', '下旬'] },
  3: { hasMonth: true, isWhole: true },
  4: { unit: '季度' },
  5: { names: ['上半年', '下半年'] },
  6: { isWhole: true },
}

/** Types that the company may add one day have months. */
export const cycleOf = (type: Id): Cycle => cycles[type] ?? { hasMonth: true }

/** "第2周", "下旬"; nothing for a report that covers a whole month or year. */
export function partName(type: Id, part?: Numeric | null) {
  const { names, unit } = cycleOf(type)
  return names?.[Number(part) - 1] ?? (unit && Number(part) ? `第${part}${unit}` : '')
}

/** "2026-05" or "2026"; empty until all of it is chosen. */
export const cycleText = ({ type, year, month }: Pick<ReportPeriod, 'type' | 'year' | 'month'>) =>
  (cycleOf(type).hasMonth ? year && month && `${year}-${month}` : year)

export function isPeriodChosen(period: ReportPeriod) {
  const { names, unit } = cycleOf(period.type)
  return cycleText(period) !== '' && (period.cyclenumber !== '' || !(names || unit))
}

/** What stands there until a part is chosen, and where there is none to choose. */
export function withoutPart(type: Id) {
  const bound = cycleOf(type).isWhole ? '-' : ''
  return { cyclenumber: '', starttime: bound, endtime: bound } as const
}

export interface Bounds {
  starttime?: string
  endtime?: string
}

/** The parts of a month or year to choose from, with the days that the server gives for each. */
export function partsOf(type: Id, periods: readonly Bounds[]) {
  const { names, unit } = cycleOf(type)
  return (names ?? (unit ? periods : [])).map((_, index) => ({ id: index + 1, name: partName(type, index + 1), ...periods[index] }))
}
