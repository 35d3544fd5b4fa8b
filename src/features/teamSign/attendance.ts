import { isSet, listOf, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { today } from '@/common/format'
import { m } from '@/common/m'
import { storedUser } from '@/features/account/userRecord'
import { storage } from '@/kit/storage'

export interface AttendancePerson {
  worker_user_id?: Id
  name?: string
  work_type_name?: string
  in_shift?: Numeric
  work_days?: Numeric
  attend_days?: Numeric
  can_correct?: Numeric
}

export interface AttendanceNodeOption {
  node_id: number
  pid: number
  name: string
  path?: string
  level?: number
}

interface AttendanceSheet {
  summary?: Partial<Record<'sign_count' | 'person_count' | 'attend_days' | 'total_work_days' | 'today_status', Numeric>>
  list?: AttendancePerson[]
  can_correct?: Numeric
  node_options?: AttendanceNodeOption[]
  class_options?: AttendanceNodeOption[]
  calendar_days?: string[]
}

/** What the user last looked at; the date isn't part of it. */
export interface AttendanceViewState {
  scope: 'team' | 'mine'
  mode: 'day' | 'month'
  /** 0 for all. */
  nodeId: number
  /** 0 for the company's own people. */
  projectId: number
}

/** In the company itself one looks at its people or at those of a project. */
export const isCompanyIdentity = () => Number(storedUser()?.category) === 1 && !(Number(storedUser()?.project_id) > 0)

/** Of the user in their company. */
export const viewKey = () => `team_sign_attendance_view_${storage.get('userid') ?? 0}_${storage.get('group') ?? 0}`

export function readView(key: string): AttendanceViewState {
  const kept = storage.get<Partial<AttendanceViewState>>(key) ?? {}
  const idOf = (id: unknown) => Math.max(0, Number(id) || 0)
  return {
    scope: kept.scope === 'mine' ? 'mine' : 'team',
    mode: kept.mode === 'month' ? 'month' : 'day',
    nodeId: idOf(kept.nodeId),
    projectId: isCompanyIdentity() ? idOf(kept.projectId) : 0,
  }
}
export const keepView = (key: string, view: AttendanceViewState) => storage.set(key, view)

/** Whose attendance is asked for, as the sheets of single people need it too. */
export const placeOf = ({ projectId }: AttendanceViewState) => ({
  ...(isCompanyIdentity() && { scope_type: projectId ? 'project' : 'company' }),
  ...(projectId > 0 && { project_id: projectId }),
})

export const questionOf = (view: AttendanceViewState, date: string) =>
  ({ scope: view.scope, mode: view.mode, date, ...(view.nodeId && { node_id: view.nodeId }), ...placeOf(view) })

export async function readAttendance(view: AttendanceViewState, date: string) {
  const sheet = recordOf(await api.teamSignAttendance<AttendanceSheet>(questionOf(view, date)))
  return {
    summary: sheet.summary ?? {},
    people: (sheet.list ?? []).map(person => ({ ...person, name: person.name ?? '' })),
    canCorrect: isSet(sheet.can_correct),
    nodes: (sheet.node_options ?? sheet.class_options ?? []).map(node => ({ ...node, node_id: Number(node.node_id) })),
    signDays: sheet.calendar_days ?? [],
  }
}

export async function listPlaces(loading: { isSilent?: boolean }) {
  const { identities_id = '', groupname } = storedUser() ?? {}
  const rows = listOf(await api.orgProjectNodeProject<{ project_id?: Id; name: string }[]>({ identities_id }, loading))
  const projects = rows.map(({ project_id, name }) => ({ id: Number(project_id) || 0, name })).filter(({ id }) => id > 0)
  return [{ id: 0, name: groupname?.trim() || '公司组织成员' }, ...projects]
}

export function nodeLabel(id: number, nodes: readonly AttendanceNodeOption[]) {
  const node = nodes.find(({ node_id }) => node_id === id)
  if (!node) return '筛选'
  return nodes.filter(({ name }) => name === node.name).length > 1 ? `${node.name}（${node.path ?? ''}）` : node.name
}

const titles = { team: { day: '今日人员状态', month: '本月人员工日' }, mine: { day: '我的考勤', month: '本月我的考勤' } }

/** Heads the list; whoever looks back mustn't take it for today's. */
export function titleOf({ scope, mode }: Pick<AttendanceViewState, 'scope' | 'mode'>, date: string) {
  const title = titles[scope][mode]
  return today().startsWith(date) ? title : title.replace(/今日|本月/, m(date).format(mode === 'day' ? 'M月D日' : 'YYYY年M月'))
}

/** What the row of somebody says. */
export function personText(person: AttendancePerson, { scope, mode }: Pick<AttendanceViewState, 'scope' | 'mode'>, todayStatus: string) {
  const { attend_days, work_days } = person
  if (scope === 'mine') return mode === 'month' ? `出勤${attend_days || 0}天 · 总工日${work_days || 0}` : todayStatus || '未签到'
  if (isSet(person.in_shift)) return '在岗中'
  return `${mode === 'month' ? '本月折合工日' : '折合工日'}:${work_days || 0}`
}
