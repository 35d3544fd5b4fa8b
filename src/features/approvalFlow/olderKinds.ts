import { recordOf } from '@/common/answers'
import { api } from '@/common/api'
import { spanText } from '@/common/format'
import { peopleFields, type FirstGenTrailItem } from './olderFlow'

type Id = number | string

/** A request of the older kind as its approvers read it. */
export interface OlderDetail {
  ID: Id
  id?: Id
  exid?: Id
  applicant_name?: string
  status?: Id
  Status?: Id
  /** Of a leave: null while the viewer has to answer. */
  Answer?: unknown
  /** Of an overtime: 1 while the viewer has to answer. */
  is_show_submit?: Id
  approval_record?: FirstGenTrailItem[]
  AddDate?: string
  AddTime?: string
  StartDate?: string
  endDate?: string
  StartTime?: string
  EndTime?: string
  dayofftypename?: string
  Day?: Id
  Hour?: Id
  Content?: string
  Reason?: string
  Remark?: string
  name?: string
  duration?: Id
  proname?: string
  Type?: Id
  workcontent?: { name: string }[]
  manager_content?: string
  username?: string
  managername?: string
  is_show_leave?: Id
}

export const minutes = (time?: string) => time?.slice(0, 16) ?? ''

interface OlderKind {
  name: string
  load: typeof api.dayoffOne
  decide(request: OlderDetail, isAgreed: boolean, text: string): Promise<unknown>
  mayDecide(request: OlderDetail): boolean
  statusOf(request: OlderDetail): unknown
  addedAt(request: OlderDetail): string | undefined
  startOf(request: OlderDetail): string | undefined
  facts(request: OlderDetail): Record<string, string | undefined>
}

export const olderKinds = {
  leave: {
    name: '请假',
    load: api.dayoffOne,
    decide: ({ exid, approval_record }, isAgreed, response) =>
      api.dayoffModifyExamine({ id: exid, answer: isAgreed ? 1 : 0, response, ...peopleFields(approval_record) }),
    mayDecide: ({ Answer, status }) => Answer === null && Number(status) !== 3,
    statusOf: ({ status }) => status,
    addedAt: ({ AddDate }) => AddDate,
    startOf: ({ StartDate }) => StartDate,
    facts: request => ({
      申请人: request.applicant_name ?? '',
      请假类型: request.dayofftypename ?? '',
      开始时间: minutes(request.StartDate),
      结束时间: minutes(request.endDate),
      请假时长: spanText(request.Day, request.Hour),
      请假原因: request.Content ?? '',
    }),
  },
  overtime: {
    name: '加班',
    load: api.workOverTimeOne,
    decide: ({ ID, approval_record }, isAgreed, remark) =>
      api.workOverTimeModifyExamine({ id: ID, status: isAgreed ? 1 : 2, remark, ...peopleFields(approval_record) }),
    mayDecide: ({ is_show_submit }) => Number(is_show_submit) === 1,
    statusOf: ({ status }) => status,
    addedAt: ({ AddTime }) => AddTime,
    startOf: ({ StartTime }) => StartTime,
    facts: request => ({
      申请人: request.applicant_name ?? '',
      项目名称: request.name ?? '',
      开始时间: minutes(request.StartTime),
      结束时间: minutes(request.EndTime),
      加班时长: `${request.duration ?? '--'}小时`,
      加班原因: request.Reason ?? '',
    }),
  },
  correction: {
    name: '补卡',
    load: api.patchDetail,
    decide: ({ id }, isAgreed, response) => api.patchArv({ id, status: isAgreed ? 1 : 2, response }),
    mayDecide: ({ Status }) => Number(Status ?? NaN) === 0,
    statusOf: ({ Status }) => Status,
    addedAt: ({ AddTime }) => AddTime,
    startOf: ({ StartTime }) => StartTime,
    facts: request => ({
      申请人: request.applicant_name ?? '',
      项目名称: request.proname ?? '',
      开始时间: Number(request.Type) === 0 ? minutes(request.StartTime) : undefined,
      结束时间: minutes(request.EndTime),
      补卡类型: Number(request.Type) === 0 ? '全天补卡' : '签退补卡',
      补卡原因: request.Content ?? '',
      工作内容: request.workcontent?.map(({ name }) => name).join('  ') ?? '',
      审批意见: request.manager_content || '无',
      审核人: request.username ?? '',
    }),
  },
} satisfies Record<string, OlderKind>

export type OlderKindName = keyof typeof olderKinds
export const olderKindOf = (name: OlderKindName): OlderKind => olderKinds[name]

export const readOlder = async (kind: OlderKindName, id?: Id) => recordOf(await olderKindOf(kind).load<OlderDetail>({ id }))
export const readOwnLeave = async (id: Id, type?: Id) => recordOf(await api.dayoffShow<OlderDetail>({ id, ...(type && { type }) }))
/** The same once it may have changed. */
export const readOwnLeaveAgain = async (id: Id) => recordOf(await api.v2dayoffshow<OlderDetail>(id))
export const readOwnOvertime = async (id?: Id, type?: Id) =>
  recordOf(await api.v2OvertimeDetail<OlderDetail>({ id, ...(type && { type }) }))
