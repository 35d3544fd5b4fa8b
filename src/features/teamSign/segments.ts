import { isSet, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import type { SegmentTimes } from './workTime'

/** One stretch of somebody's work, by the code of a team leader. */
export interface SignSegment {
  signed_id: Id
  date?: string
  siged_time?: string
  end_time?: string
  is_next_day?: Numeric
  in_shift?: Numeric
  can_correct?: Numeric
  address?: string
  project_name?: string
  sign_source_text?: string
  minutes_text?: string
  day_total_minutes_text?: string
  day_work_days?: Numeric
  signature_url?: string
}

export interface SheetQuestion {
  mode: 'day' | 'month'
  date: string
  worker_user_id?: number
  project_id?: number
  scope_type?: string
}

export async function readSheet(question: SheetQuestion) {
  interface Answer { header?: { title?: string; period_work_days?: Numeric } | null; rows?: SignSegment[] | null }
  const { header, rows } = recordOf(await api.teamSignDetail<Answer>(question))
  return { header: header ?? {}, rows: rows ?? [] }
}

export interface CorrectedSegment extends SegmentTimes {
  signed_id: number
  siged_date?: string
}

/** What is changed of a segment; one that still lasts has no end. */
export const timesOf = ({ siged_time, end_time, in_shift, is_next_day }: SignSegment): SegmentTimes => ({
  siged_time: siged_time || '',
  end_time: (!isSet(in_shift) && end_time) || '',
  end_next_day: !isSet(in_shift) && isSet(is_next_day) ? 1 : 0,
})

export const correct = (change: { worker_user_id: number; date: string; reason: string; segments: CorrectedSegment[] }) =>
  api.teamSignCorrect<{ day_work_days?: Numeric } | null>(change)
