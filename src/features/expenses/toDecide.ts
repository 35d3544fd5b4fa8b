import { settingsOf } from '@/common/answers'
import { api } from '@/common/api'
import { toNumber } from '@/common/format'
import { m } from '@/common/m'
import { approverParams, type ArvQuery } from '@/features/approvalFlow/arvKinds'
import {
  askGroups, statusOf, uploadSignature, type BatchDecision, type TryDecision,
} from '@/features/approvalFlow/decision'
import { isNew, type Tickable } from '@/features/approvalFlow/ticks'

type Id = number | string

/** What somebody has spent, or a device has cost; their ids are counted apart. */
export interface ExpenseRow extends Tickable {
  costType: 1 | 2
  id: Id
  try_recordid?: Id
  username?: string
  addtime?: string
  proname?: string
  typename?: string
  total?: Id | null
  money?: Id | null
}

interface ServerRow extends Omit<ExpenseRow, 'costType' | 'isFixed'> {
  s_status?: Id
  is_examine?: Id
}

const isDecidable = ({ s_status, is_examine }: ServerRow) => Number(s_status) !== 2 && Number(is_examine ?? 1) !== 0

/** In milliseconds; what can't be read is the oldest. */
const timeOf = ({ addtime = '' }: ExpenseRow) => m(addtime).valueOf() || 0

/** All of a tab, newest first; of the same second claims come before what devices have cost. */
export function sortExpenses({ expense, device }: { expense?: ServerRow[] | null; device?: ServerRow[] | null }): ExpenseRow[] {
  return [
    ...(expense ?? []).map(row => ({ ...row, costType: 1 as const, isFixed: !isDecidable(row) })),
    ...(device ?? []).map(row => ({ ...row, costType: 2 as const, isFixed: true })),
  ].sort((a, b) => timeOf(b) - timeOf(a))
}

export async function listExpenses(isFinance: boolean, { tab: status, search }: ArvQuery, projectId?: Id) {
  const ask = isFinance ? api.expensefinancemanager : api.expensedepartmentmanager
  return { rows: sortExpenses(settingsOf(await ask<Parameters<typeof sortExpenses>[0]>({ status, search, ...approverParams(projectId) }))) }
}

export const amountOf = ({ total, money }: ExpenseRow) => `${(toNumber(total) ? total : money) ?? '--'}元`

export const listExpenseGroups = async (rows: readonly ExpenseRow[]) => (rows.some(isNew)
  ? []
  : askGroups(api.v3ApprovalExpenseBatchApprovalUser, rows.map(({ id }) => id)))

/** A signature goes along with a refusal too, where one was drawn. */
export async function decideExpenses(rows: readonly ExpenseRow[], decision: BatchDecision) {
  const { isAgreed, remark: reason, next, signature } = decision
  const signed = signature ? { xfileid: await uploadSignature(signature) } : {}
  if (!rows.some(isNew)) {
    await api.v3ApprovalExpenseBatchSave({ type: Number(isAgreed), approval_data: next, reason, ...signed })
    return '操作成功'
  }
  const list = rows.map(({ id, try_recordid }) => ({ id, try_recordid }))
  const { message } = await api.expenseStatus({ list, status: statusOf(decision), reason, ...signed } satisfies TryDecision)
  return message || '操作成功'
}
