import { listOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { addedAt } from '@/features/approvalFlow/addedAt'
import type { FlowRow } from '@/features/approvalFlow/flowRow'
import { requestStatus } from '@/features/approvalFlow/requestStatus'
import { requestStatusOf } from './codes'

export interface Colleague {
  ID: Id
  username: string
}

interface Department {
  Name: string
  user_data?: Colleague[] | null
}

/** The management decides about wages. */
export const listApprovers = async () => listOf(await api.getdepartment<Department[]>())
  .filter(({ Name }) => Name === '总经办')
  .flatMap(({ user_data }) => user_data ?? [])

/** What all that is asked for about wages tells of itself. */
export interface WageRequest {
  Status?: Numeric
  DateSubmit?: string
  /** When it was decided. */
  UpdateTime?: string | null
  /** From when it holds, or when it is paid out. */
  DateApply?: string | null
}

/** Not refused: an equal one would be a second. */
export const isStanding = ({ Status }: WageRequest) => requestStatusOf(Status) < 2

export const dateOf = ({ DateApply }: Pick<WageRequest, 'DateApply'>) => DateApply?.slice(0, 10) ?? ''

const outcomes = ['审批处理中...', '已同意', '已拒绝']

export interface Involved {
  applicant?: string
  /** Of a bonus. */
  payee?: string
  approver?: string
}

export function trailOf({ Status, DateSubmit, UpdateTime }: WageRequest, { applicant, payee, approver }: Involved): FlowRow[] {
  const status = requestStatusOf(Status)
  return [
    { title: '申请人', people: [{ name: applicant }], time: addedAt(DateSubmit) },
    ...(payee ? [{ title: '收款人', people: [{ name: payee }] }] : []),
    {
      title: '审核人',
      people: [{ name: approver }],
      time: addedAt(UpdateTime ?? ''),
      status: { text: `（${outcomes[status]}）`, color: requestStatus(status).color },
    },
  ]
}
