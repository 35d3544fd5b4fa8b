import { isSet } from '@/common/answers'
import { getImg } from '@/common/pictures'
import type { SignSegment } from './segments'
import { hoursText, segMinutes, workDaysOf, type SegmentTimes } from './workTime'

/** Stretches of work at one place, one after the other. */
interface PlaceGroup {
  place: string
  segments: SignSegment[]
}

/** A date's work, with its sums. */
export interface SheetDateGroup {
  date: string
  places: PlaceGroup[]
  total: string
  workDays: string
}

/** "8.5h" is read as "8.5小时". */
export const hoursLabel = (text = '') => (/^[\d.]+h$/.test(text) ? text.replace('h', '小时') : text)

/** The day alone, or with its month where that is another one. */
export function dateText(date: string, sheetDate: string) {
  const [year, month, day] = date.split('-')
  if (!day) return date
  return `${year}-${month}` === sheetDate.slice(0, 7) ? String(Number(day)) : `${Number(month)}/${Number(day)}`
}

export function groupRows(rows: readonly SignSegment[]): SheetDateGroup[] {
  const groups = new Map<string, SheetDateGroup>()
  for (const row of rows) {
    const { date = '', day_total_minutes_text, day_work_days } = row
    const group = groups.get(date) ?? { date, places: [], total: '', workDays: '' }
    groups.set(date, group)
    group.total ||= hoursLabel(day_total_minutes_text)
    group.workDays ||= String(day_work_days ?? '')
    const place = row.address || row.project_name || ''
    if (group.places.at(-1)?.place === place) group.places.at(-1)!.segments.push(row)
    else group.places.push({ place, segments: [row] })
  }
  return [...groups.values()].map(group => ({ ...group, total: group.total || '0小时', workDays: group.workDays || '0' }))
}

export const endText = ({ in_shift, end_time }: SignSegment) => (!isSet(in_shift) && end_time) || '—'
export const durationText = ({ in_shift, minutes_text }: SignSegment) => (isSet(in_shift) ? '在岗中' : hoursLabel(minutes_text))
/** The server begins its paths with any number of slashes, or none. */
export const signatureOf = ({ signature_url }: SignSegment) =>
  signature_url && getImg(signature_url.replace(/^\/*(?!\/|http)/, '/'))

export function correctPreview(times: SegmentTimes) {
  if (!times.siged_time || !times.end_time) return '在岗中（不计工时）'
  const minutes = segMinutes(times)
  return typeof minutes === 'string' ? minutes : `${hoursText(minutes)}h ≈ ${workDaysOf(minutes)} 工日`
}
