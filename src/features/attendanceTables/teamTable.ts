import { settingsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { exports } from '@/common/exports'
import { storedUser } from '@/features/account/userRecord'

/** How the totals of somebody's month are called, and under which names they come. */
export const totals = {
  '全勤天数': 'quanqin_num',
  '出勤天数': 'attendance_day',
  '加班(小时)': 'workovertime_num',
  '事假': 'sj_num',
  '病假': 'bj_num',
  '调休': 'tx_num',
  '年假': 'nj_num',
  '婚假': 'hj_num',
  '产假': 'cj_num',
  '丧假': 'sangjia_num',
  '缺勤': 'qq_num',
  '本月工时(分钟)': 'work_minutes',
  '折合工日': 'work_days',
} as const

export type TeamTablePerson = Partial<Record<typeof totals[keyof typeof totals], Numeric>> & {
  ID: Id
  Name: string
  list?: { SignedDate: Numeric; code?: string }[] | null
  /** The days on which somebody came, by their dates. */
  work_daily?: Record<string, { attend?: unknown }> | null
}

export interface TeamTableGroup {
  Name: string
  user_data?: TeamTablePerson[]
}

export interface TeamTableFilter {
  year: string
  month: string
  search: string
  nodeIds: Id[]
  /** 1: only people with sign-ins. */
  type: 0 | 1
  projectId: number
  merge: boolean
}

export interface Department {
  id: Id
  name: string
}

/** Each project has crews of the same names, and the server doesn't say whose they are: a name stands once, for all of them. */
export function byName(departments: readonly Department[]): Department[] {
  const ids = new Map<string, Id[]>()
  for (const { id, name } of departments) ids.set(name, [...ids.get(name) ?? [], id])
  return [...ids].map(([name, same]) => ({ name, id: same.join() }))
}

export interface ScopeProject {
  project_id: Id
  name: string
}

interface TeamTableAnswer {
  groups?: TeamTableGroup[]
  org_nodes?: Department[]
  projects?: ScopeProject[]
}

/** What every question about a team says of its scope. */
export const scopeParams = ({ projectId, merge, nodeIds }: Pick<TeamTableFilter, 'projectId' | 'merge' | 'nodeIds'>) => ({
  identities_id: storedUser()?.org_identities_id ?? 0,
  project_id: projectId,
  merge: merge ? 1 : 0,
  node_ids: nodeIds.join(),
})

const paramsOf = (filter: TeamTableFilter) => ({
  year: filter.year.slice(0, 4),
  month: filter.month.slice(0, 2),
  search: filter.search,
  type: filter.type,
  ...scopeParams(filter),
})

export const readTeamTable = async (filter: TeamTableFilter) =>
  ({ ...settingsOf(await api.teamAttendanceTable<TeamTableAnswer>(paramsOf(filter))), month: monthOf(filter) })

export const exportTeamTable = (filter: TeamTableFilter) => exports('v5/team-attendance/export', paramsOf(filter))

export const monthOf = ({ year, month }: Pick<TeamTableFilter, 'year' | 'month'>) => `${year.slice(0, 4)}-${month.slice(0, 2)}`

/** The codes noted for a day, else a tick where somebody came. */
export function dayText({ list, work_daily }: TeamTablePerson, date: string) {
  const noted = list?.filter(({ SignedDate }) => Number(SignedDate) === Number(date.slice(8)))
  if (noted?.length) return noted.map(({ code }) => code ?? '').join('')
  return Number(work_daily?.[date]?.attend) ? '√' : ''
}

export const COMPANY = '公司组织成员'

export function scopeText(projectId: number, projects: readonly ScopeProject[]) {
  if (!projectId) return COMPANY
  const project = projects.find(({ project_id }) => Number(project_id) === projectId)
  return project ? `项目：${project.name}` : `项目#${projectId}`
}
