import { listIn, listOf, settingsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { downloadUrl, exports, saveExport } from '@/common/exports'
import { operationUrl } from '@/common/request'
import { olderColor } from '@/features/approvalFlow/requestStatus'
import { scopeParams, type Department, type ScopeProject, type TeamTableFilter } from './teamTable'
import type { Period } from './period'

export type TeamFilter = Pick<TeamTableFilter, 'projectId' | 'merge' | 'nodeIds'> & { period: Period }

export interface TeamStatRow {
  userid: Id
  username: string
  proname?: string
  startime?: string
  endtime?: string
  day?: Numeric
  hour?: Numeric
}

export const statKinds = [
  { title: '请假统计', length: '请假时长', ask: api.teamAttendanceLeave, file: 'v5/team-attendance/exportLeave' },
  { title: '加班统计', length: '加班时长', ask: api.teamAttendanceOvertime, file: 'v5/team-attendance/exportOvertime' },
]

export async function readScope(projectId: number) {
  const { identities_id, project_id } = scopeParams({ projectId, merge: false, nodeIds: [] })
  return settingsOf(await api.teamAttendanceNodes<{ org_nodes?: Department[]; projects?: ScopeProject[] }>({ identities_id, project_id }))
}

const paramsOf = ({ period, ...scope }: TeamFilter) => ({ ...period, ...scopeParams(scope) })

export const listStats = async (tab: number, filter: TeamFilter) => listOf(await statKinds[tab]!.ask<TeamStatRow[]>(paramsOf(filter)))
export const exportStats = (tab: number, filter: TeamFilter) => exports(statKinds[tab]!.file, paramsOf(filter))

/** A request in somebody's own table; leave and overtime name some things differently. */
export interface PersonStatRow {
  AddDate?: string
  AddTime?: string
  proname?: string
  typename?: string
  StartDate?: string
  StartTime?: string
  EndDate?: string
  EndTime?: string
  day?: Numeric
  hour?: Numeric
  Answer?: Numeric
  status?: Numeric
  username?: string
  Content?: string
}

interface Total {
  Name: string
  day?: Numeric
  hour?: Numeric
}

interface PersonTable {
  rows: PersonStatRow[]
  totals: Total[]
}

export async function readPersonLeave(userid: Id, period: Period): Promise<PersonTable> {
  const { dayoff, type } = settingsOf(await api.dayoffdetail<{ dayoff?: PersonStatRow[]; type?: Total[] }>({ userid, ...period }))
  return { rows: dayoff ?? [], totals: listIn(type) }
}

export async function readPersonOvertime(userid: Id, period: Period): Promise<PersonTable> {
  const answer = await api.workovertimedetail<{ worktime?: PersonStatRow[]; day?: Numeric; hour?: Numeric }>({ userid, ...period })
  const { worktime, day, hour } = settingsOf(answer)
  return { rows: worktime ?? [], totals: [{ Name: '加班', day, hour }] }
}

export const exportPersonLeave = (userid: Id, { starttime, endtime, type }: Period) =>
  saveExport(downloadUrl(operationUrl('excel/dayoffdetail'), { userid, starttime, endtime, type }), 3000)

export const answerOf = ({ status, Answer = status }: PersonStatRow) =>
  ({ text: ['待审批', '已同意'][Number(Answer)] ?? '已拒绝', color: olderColor(Answer) })
