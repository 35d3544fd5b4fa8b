import { isSet, recordOf, type Numeric, type PageQuery } from '@/common/answers'
import { api } from '@/common/api'
import { shortTime } from './workTime'

export interface WorkTimeRecord {
  date: string
  in_shift?: Numeric | boolean
  work_days?: Numeric
  project_name?: string
  team_name?: string
  siged_time?: string
  end_time?: string
  is_next_day?: Numeric | boolean
  work_type_name?: string
}

/** A page of the user's own work, and the month's total. */
export async function listOwnWork({ pagenum: page, pagesize }: PageQuery) {
  interface Answer { list?: WorkTimeRecord[] | null; total?: Numeric; month_total_work_days?: Numeric }
  const { list, total, month_total_work_days } = recordOf(await api.teamSignMyList<Answer>({ page, pagesize }))
  const rows = list ?? []
  return { rows, count: Number(total) || rows.length, monthTotal: month_total_work_days || '0' }
}

export const timeLine = ({ siged_time, end_time, is_next_day }: WorkTimeRecord) =>
  `${shortTime(siged_time)} - ${shortTime(end_time) || '—'}${isSet(is_next_day) ? ' 次日' : ''}`
