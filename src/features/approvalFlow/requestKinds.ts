import { recordOf } from '@/common/answers'
import { api } from '@/common/api'
import { hoursText } from '@/common/format'
import type { TrailStep } from './tryTrail'

type Id = number | string

/** A request as its own page reads it; each kind has names of its own for what it is about. */
export interface RequestDetail {
  ID: Id
  u_name?: string
  status?: number | string
  /** 1: the viewer is in turn to decide. */
  is_now?: number | string
  /** 0 while nobody has decided. */
  is_examine?: number | string
  is_new?: number | string
  /** 1 for the company, else for a project. */
  category?: number | string
  company_name?: string
  project_name?: string
  name?: string
  proname?: string
  approval?: TrailStep[]

  AddDate?: string
  AddTime?: string
  StartDate?: string
  EndDate?: string
  StartTime?: string
  EndTime?: string
  type_name?: string
  Day?: number | string
  Hour?: number | string | null
  duration?: number | string | null
  Days?: number | string | null
  Type?: number | string
  Content?: string
  Reason?: string
  workcontent?: { name: string }[]
}

interface RequestKind {
  /** "请假": what the applicant has sent. */
  name: string
  load: typeof api.orgTryRecordApproval
  decide: typeof api.orgTryRecordStatus
  withdraw: typeof api.dayoffRevoke
  needsReason: boolean
  addedAt(request: RequestDetail): string | undefined
  summary(request: RequestDetail): string
  times(request: RequestDetail): (string | undefined)[]
  facts(request: RequestDetail): Record<string, string | undefined>
}

const place = ({ category, company_name, project_name }: RequestDetail, otherwise = '') => (Number(category) === 1
  ? { 公司名称: company_name || otherwise }
  : { 项目名称: project_name || otherwise })

const shown = (value?: number | string | null) => (Number(value) ? value : undefined)
const isWholeDay = ({ Type }: RequestDetail) => Number(Type) === 0

export const kinds = {
  leave: {
    name: '请假',
    load: api.orgTryRecordApproval,
    decide: api.orgTryRecordStatus,
    withdraw: api.dayoffRevoke,
    needsReason: true,
    addedAt: ({ AddDate }) => AddDate,
    summary: ({ type_name, Day, Hour }) =>
      [type_name, shown(Day) && `${Day}天`, shown(Hour) && `${Hour}小时`].filter(Boolean).join(' '),
    times: ({ StartDate, EndDate }) => [StartDate, EndDate],
    facts: request => ({ 请假原因: request.Content ?? '', ...place(request) }),
  },
  overtime: {
    name: '加班',
    load: api.workovertimeApproval,
    decide: api.orgTryRecordWorkStatus,
    withdraw: api.workovertimeRevoke,
    needsReason: true,
    addedAt: ({ AddTime, AddDate }) => AddTime || AddDate,
    summary: ({ duration, Days, Hour }) => `加班 ${hoursText(duration ?? Days ?? Hour)}`,
    times: ({ StartTime, EndTime }) => [StartTime, EndTime],
    facts: request => ({ 加班原因: request.Reason ?? '', ...place(request, request.name) }),
  },
  correction: {
    name: '补卡',
    load: api.signedmendApproval,
    decide: api.orgTryRecordWorkStatus,
    withdraw: api.signedmendRevoke,
    needsReason: false,
    addedAt: ({ AddTime }) => AddTime,
    summary: request => (isWholeDay(request) ? '全天补卡' : '签退补卡'),
    times: request => [...isWholeDay(request) ? [request.StartTime] : [], request.EndTime],
    facts: ({ Content, workcontent, category, company_name, project_name, proname }) => ({
      补卡原因: Content ?? '',
      工作内容: workcontent?.length ? workcontent.map(({ name }) => name).join('  ') : undefined,
      补卡地点: (Number(category) === 1 ? company_name : project_name) || proname || '',
    }),
  },
} satisfies Record<string, RequestKind>

export type RequestKindName = keyof typeof kinds
export const kindOf = (name: RequestKindName): RequestKind => kinds[name]

export const readRequest = async (kind: RequestKindName, params: object) => recordOf(await kindOf(kind).load<RequestDetail>(params))
