import { addOnce } from '@/common/addOnce'
import { recordOf, settingsOf, type Numeric } from '@/common/answers'
import { api } from '@/common/api'

/** Somebody's report that their work time was noted wrongly. */
export interface SignInReport {
  id: number
  reporter_name?: string
  ctime?: string
  content?: string
  /** 0: of no type. */
  reason_type?: Numeric
  reason_text?: string
  leader_name?: string
  leader_position?: string
}

/** Whoever reports can't look at it afterwards. */
export const sendReport = addOnce('举报', {
  toSend: (content: string) => ({ leader_person_id: 0, reason_type: 0, content }),
  send: api.teamSignReport,
  under: ({ content }) => content,
})
export const listReports = async () => settingsOf(await api.teamSignReportList<{ list?: SignInReport[] }>()).list ?? []
export const readReport = async (id: number) => recordOf(await api.teamSignReportDetail<SignInReport>({ id }))
