import { listOf, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { downloadUrl, saveExport } from '@/common/exports'
import { m } from '@/common/m'
import { operationUrl } from '@/common/request'
import type { Department } from '@/features/organisation/departments'

export interface SignRecord {
  /** 0 awaits review, 2 was rejected. */
  is_check?: Numeric
  /** 0 for a sign-in, else a leave. */
  days?: Numeric
  code?: string
  /** Why it was rejected, and by whom. */
  content?: string
  managername?: string
  /** Where. */
  proname?: string
  SigedTime?: string
  EndTime?: string
  /** What was done. */
  str?: string
}

/** A day of somebody's month; the server gives all of them, from the first. */
export interface MonthSignDay {
  signed?: SignRecord[] | null
  workovertime?: unknown
  days_name?: string
  tiaoxiuTime?: string
  workovertime_name?: string
}

/** What a code on a day means. */
interface DayCode {
  ID: Id
  Name: string
  Code?: string
}

const monthParams = (month: string) => ({ year: month.slice(0, 4), month: month.slice(5) })

export async function readMonth(month: string, userid?: Id) {
  return listOf(await api.mysigned<MonthSignDay[]>({ ...monthParams(month), ...(userid && { userid }) }))
}

export const listDayCodes = async () => listOf(await api.mysignedTip<DayCode[]>())

export const exportMonth = (month: string, userid: Id = '') =>
  saveExport(downloadUrl(operationUrl('excel/mysigned'), { ...monthParams(month), userid }), 3000)

export const listMembers = async (search: string) =>
  recordOf(await api.getusertype<{ user_data?: Department[] }>({ search })).user_data ?? []

const REJECTED = '审核拒绝 '

/** What stands below a day, and why it was rejected. */
export function markOf({ signed, workovertime }: MonthSignDay) {
  let text = ''
  let rejection: string | undefined
  for (const { is_check, days, code, content, managername } of signed ?? []) {
    const check = Number(is_check)
    const waiting = Number(days) ? '请假审核 ' : '签到审核 '
    if (check === 0) text += text.includes(waiting) ? '' : waiting
    else if (check === 2) {
      text += REJECTED
      rejection = `${content ?? ''}，\n有疑问请联系审核人：${managername ?? ''}`
    } else if (code) text += `${code} `
  }
  return { text: workovertime ? `${text}JB ` : text, rejection }
}

export const thisMonth = () => m().format('YYYY-MM')
export const isToday = (month: string, day: number) => month === thisMonth() && day === m().date()
const isMonth = (text: string) => m(text, 'YYYY-MM', true).isValid()
/** Days before the first of a month, in weeks that begin on Monday. */
export const blanksBefore = (month: string) => (m(`${month}-01`).day() + 6) % 7
export const daysIn = (month: string) => Array.from({ length: m(`${month}-01`).daysInMonth() }, (_, index) => index + 1)
export const monthText = (month: string) => (isMonth(month) ? m(month).format('YYYY年MM月') : month)
