import { rowsOf } from '@/common/answers'
import { api } from '@/common/api'
import { hoursText, minuteText, spanText } from '@/common/format'
import { ownPost, storedUser } from '@/features/account/userRecord'
import { askGroups, statusOf, type BatchDecision, type TryDecision } from './decision'
import { isNew, type Tickable } from './ticks'

type Id = number | string

/** A request as the lists of its approvers read it; each kind has names of its own for what it is about. */
export interface ArvRow extends Tickable {
  ID: Id
  id?: Id
  try_recordid?: Id
  username?: string
  AddDate?: string
  AddTime?: string
  dayofftypename?: string
  StartDate?: string
  endDate?: string
  StartTime?: string
  EndTime?: string
  Day?: Id | null
  Hour?: Id | null
  field?: string
  duration?: Id | null
  Days?: Id | null
  Content?: string
  Reason?: string
  Remark?: string
  manager_content?: string
  category?: Id
  name?: string
  proname?: string
  company_name?: string
  project_name?: string
  Type?: Id
  workcontent?: { name: string }[]
}

export interface ArvQuery {
  tab: number
  search: string
  pagenum: number
  pagesize: number
}

interface ArvKind {
  name: string
  /** `new_type` */
  code: number
  list: typeof api.overtimeArvList
  /** Who may come next, for requests of the older kind. */
  groups?: typeof api.dayoffBatchApprovalUser
  decide: typeof api.orgTryRecordStatus
  decideOlder(ids: Id[], decision: BatchDecision): Promise<unknown>
  needsRemark?: boolean
  /** Where its number isn't simply its `ID`. */
  idOf?(row: ArvRow): Id
  addedAt(row: ArvRow): string | undefined
  facts(row: ArvRow, tab: number): Record<string, string | undefined>
}

const placeName = ({ category, company_name, project_name }: ArvRow) => (Number(category) === 1 ? company_name : project_name)

export const arvKinds = {
  leave: {
    name: '请假',
    code: 1,
    list: api.v2dayoffexaminelist,
    groups: api.dayoffBatchApprovalUser,
    decide: api.orgTryRecordStatus,
    decideOlder: (_, { isAgreed, next, remark }) => api.dayoffBatch({ type: Number(isAgreed), approval_data: next, reason: remark }),
    needsRemark: true,
    addedAt: ({ AddDate }) => AddDate,
    facts: ({ dayofftypename, StartDate, endDate, Day, Hour, field, Content }) => ({
      请假类型: dayofftypename ?? '',
      开始时间: minuteText(StartDate),
      结束时间: minuteText(endDate),
      请假时长: spanText(Day, Hour, field === '日历天' ? field : '天'),
      请假原因: Content ?? '',
    }),
  },
  overtime: {
    name: '加班',
    code: 2,
    list: api.overtimeArvList,
    groups: api.v2WorkOverTimeBatchApprovalUser,
    decide: api.orgTryRecordWorkStatus,
    decideOlder: (_, { isAgreed, next, remark }) =>
      api.v2WorkOverTimeBatchSave({ status: Number(isAgreed), approval_data: next, remark }),
    addedAt: ({ AddTime }) => AddTime,
    facts: (row, tab) => ({
      [Number(row.category) === 1 ? '公司名称' : '项目名称']: row.name || placeName(row) || undefined,
      开始时间: minuteText(row.StartTime),
      结束时间: minuteText(row.EndTime),
      加班时长: hoursText(row.duration ?? row.Days),
      加班原因及内容: row.Reason || undefined,
      审批意见: (tab && row.Remark) || undefined,
    }),
  },
  correction: {
    name: '补卡',
    code: 14,
    list: api.signedmendExamine,
    decide: api.orgTryRecordWorkStatus,
    decideOlder: (ids, decision) => (ids.length === 1
      ? api.patchArv({ id: ids[0], status: statusOf(decision), response: decision.remark })
      : api.batchsignedMend({ id: ids, status: statusOf(decision), remark: decision.remark })),
    idOf: ({ id, ID }) => id ?? ID,
    addedAt: ({ AddTime }) => AddTime,
    facts: (row, tab) => ({
      [tab ? '签到地点' : '补卡地点']: row.proname || row.name || placeName(row) || undefined,
      开始时间: Number(row.Type) === 0 ? minuteText(row.StartTime) : undefined,
      结束时间: minuteText(row.EndTime),
      补卡类型: Number(row.Type) === 0 ? '全天补卡' : '签退补卡',
      补卡原因: row.Content || undefined,
      工作内容: row.workcontent?.length ? row.workcontent.map(({ name }) => name).join('  ') : undefined,
      审批意见: (tab && row.manager_content) || undefined,
    }),
  },
} satisfies Record<string, ArvKind>

export type ArvKindName = keyof typeof arvKinds
export const arvKindOf = (name: ArvKindName): ArvKind => arvKinds[name]

/** Who asks for a list, and for which project. */
export function approverParams(project_id?: Id) {
  const { category, identities_id, person_id } = ownPost()
  return { project_id, category, identities_id, person_id }
}

/** The same for the project in which the user works. */
export const ownApprover = () => approverParams(storedUser()?.project_id)

export async function listToDecide(kind: ArvKindName, { tab: type, ...query }: ArvQuery, projectId?: Id) {
  const { list, code, idOf } = arvKindOf(kind)
  const { rows, count } = rowsOf(await list<ArvRow[]>({ ...query, type, ...approverParams(projectId), new_type: code }))
  return { count, rows: idOf ? rows.map(row => ({ ...row, ID: idOf(row) })) : rows }
}

/** Nobody is named for the next step of a flow that the company has set up. */
export async function listGroups(kind: ArvKindName, rows: readonly ArvRow[]) {
  const { groups } = arvKindOf(kind)
  return groups && !rows.some(isNew) ? askGroups(groups, rows.map(({ ID }) => ID)) : []
}

export async function sendDecision(kind: ArvKindName, rows: readonly ArvRow[], decision: BatchDecision) {
  const { decide, decideOlder } = arvKindOf(kind)
  const list = rows.map(({ ID, try_recordid }) => ({ ID, try_recordid }))
  if (rows.some(isNew)) await decide({ list, status: statusOf(decision), reason: decision.remark } satisfies TryDecision)
  else await decideOlder(rows.map(({ ID }) => ID), decision)
  return '操作成功'
}
