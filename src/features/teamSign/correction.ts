import { isSet } from '@/common/answers'
import { today } from '@/common/format'
import { timesOf, type CorrectedSegment, type SignSegment } from './segments'
import { segMinutes, workDaysOf } from './workTime'

/** What a leader may correct of somebody's day. */
export interface Correction {
  date: string
  rows: Required<CorrectedSegment>[]
  /** Segments of the day that others answer for. */
  others: number
}

/** The day of a sheet; a month's is today, as nobody corrects a whole month. */
export const dayToCorrect = (date: string) => (/^\d{4}-\d{2}-\d{2}$/.test(date) ? date : today())

/** Whoever is still at work belongs to every day. */
export function correctionOf(date: string, segments: readonly SignSegment[]): Correction {
  const ofDay = segments.filter(segment => segment.date === date || isSet(segment.in_shift))
  const own = ofDay.filter(({ can_correct }) => isSet(can_correct))
  return {
    date,
    rows: own.map(segment => ({ signed_id: Number(segment.signed_id), siged_date: segment.date || date, ...timesOf(segment) })),
    others: ofDay.length - own.length,
  }
}

/** The day's work in days, or the first fault. */
export function correctCalc({ rows }: Correction): number | string {
  const lengths = rows.map(segMinutes)
  return lengths.find(length => typeof length === 'string') ?? workDaysOf((lengths as number[]).reduce((sum, length) => sum + length, 0))
}

export function correctNote({ date, rows, others }: Correction) {
  const open = rows.filter(({ end_time }) => !end_time).length
  const elsewhere = rows.filter(({ siged_date }) => siged_date !== date).length
  return [
    open && `含 ${open} 段在班中，不计工时`,
    elsewhere && `含 ${elsewhere} 段归属其它日期，按该段自己的日期保存`,
    others && `另有 ${others} 段不归你校正，未计入`,
  ].filter(Boolean).join('；')
}

export const correctChanged = (rows: Correction['rows'], before: Correction['rows']) =>
  rows.filter(row => JSON.stringify(row) !== JSON.stringify(before.find(({ signed_id }) => signed_id === row.signed_id)))
