import { rowsOf, type Id, type Numeric, type PageQuery } from '@/common/answers'
import { api } from '@/common/api'
import { m } from '@/common/m'

interface Position {
  latitude: Numeric
  longitude: Numeric
}

/** A shift that a worker has signed for, to be looked through. */
export interface DutyRecord {
  id: Id
  username: string
  department_name?: string
  create_time?: string
  project_name?: string
  signed_time?: string
  signed_end_time?: string
  signed_position?: Position | null
  signed_end_position?: Position | null
  sign_type?: string
  work_remark?: string
  examine_username?: string
  work_duty_hour?: Numeric | null
  status_name?: string
  duty_time?: string | null
  remark?: string
  approval_type?: string
}

export interface DutyQuery extends PageQuery {
  tab: number
  search: string
  search_type: 'name' | 'department'
  signed_id?: string
}

export const listDuty = async ({ tab: status, search: name, ...query }: DutyQuery) =>
  rowsOf(await api.v2signedlabourerrecordgetList<DutyRecord[]>({ ...query, status, name }))

/** Who was on duty, for how many hours; or why they weren't. */
export const reviewDuty = (id: Id[], review: { duty_time: number[] } | { remark: string }) =>
  api.v2signedlabourerrecordbatchExamine({ id, status: 'remark' in review ? 1 : 2, ...review })

export const correctHours = ({ id, approval_type = '' }: DutyRecord, duty_time: number) =>
  api.v5signedlabourerrecordedit({ id, duty_time, approval_type })

export const hasHours = ({ approval_type }: DutyRecord) => !['signin_anomaly', 'signed_record'].includes(approval_type ?? '')

export const proposedHours = ({ work_duty_hour }: DutyRecord) => (Number(work_duty_hour) ? String(work_duty_hour) : '')
export const shownHours = ({ duty_time }: DutyRecord) => String(duty_time ?? '').replace('小时', '').replace('--', '').trim()
/** Somebody may have several. */
export const shiftOf = ({ username, signed_time }: DutyRecord) => `${username} ${signed_time ? m(signed_time).format('M月D日') : ''}`

export const shiftFacts = (row: DutyRecord) => ({
  打卡地点: row.project_name ?? '',
  签到时间: row.signed_time ?? '',
  签退时间: row.signed_end_time ?? '',
  签到类型: row.sign_type ?? '',
  工作内容: row.work_remark || undefined,
})

/** Nothing for what is no number, or more than a day has: a point forgotten in "10.8" would be paid ten times. */
export const hoursIn = (text: string) => (text.trim() && Number(text) >= 0 && Number(text) <= 24 ? Number(text) : undefined)
