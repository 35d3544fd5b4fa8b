import { givenNumber, listIn, settingsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { toNumber } from '@/common/format'
import { addedAt } from '@/features/approvalFlow/addedAt'
import { approverParams } from '@/features/approvalFlow/approver'
import { askGroups, quickTags, statusOf, uploadSignature, type TryDecision } from '@/features/approvalFlow/decision'
import type { ArvKind } from '@/features/approvalFlow/requestKind'
import { isNew, type Tickable } from '@/features/approvalFlow/ticks'
import { openPage } from '@/kit/pages'

/** What somebody has spent, or a device has cost; their ids are counted apart. */
interface ExpenseRow extends Tickable {
  costType: 1 | 2
  id: Id
  try_recordid?: Id
  username?: string
  addtime?: string
  proname?: string
  typename?: string
  total?: Numeric | null
  money?: Numeric | null
}

interface ServerRow extends Omit<ExpenseRow, 'costType' | 'table' | 'isFixed'> {
  s_status?: Numeric
  is_examine?: Numeric
}

const isDecidable = ({ s_status, is_examine }: ServerRow) => Number(s_status) !== 2 && givenNumber(is_examine) !== 0

/** All of a tab, newest first; of the same second claims come before what devices have cost. */
export function sortExpenses({ expense, device }: { expense?: ServerRow[] | null; device?: ServerRow[] | null }): ExpenseRow[] {
  return [
    ...(expense ?? []).map(row => ({ ...row, costType: 1 as const, isFixed: !isDecidable(row) })),
    ...listIn(device).map(row => ({ ...row, costType: 2 as const, table: 'device', isFixed: true })),
  ].sort((a, b) => (b.addtime ?? '').localeCompare(a.addtime ?? ''))
}

export const amountOf = ({ total, money }: ExpenseRow) => `${(toNumber(total) ? total : money) ?? '--'}元`

/** As they reach an approver's office: 1 the department, 2 finance. */
export const expensesIn = (dType: Numeric | undefined): ArvKind<ExpenseRow> => ({
  name: '费用',
  tabs: ['待审批', '已同意', '已拒绝'],

  async ask({ tab: status, search }, projectId) {
    const ask = Number(dType) === 2 ? api.expensefinancemanager : api.expensedepartmentmanager
    const answer = await ask<Parameters<typeof sortExpenses>[0]>({ status, search, ...approverParams(projectId) })
    return { rows: sortExpenses(settingsOf(answer)) }
  },

  headOf: ({ username, costType, addtime }) =>
    ({ title: `${username ?? ''}提交的${costType === 2 ? '设备费用' : '费用'}申请`, time: addedAt(addtime) }),
  facts: row => ({ 项目名称: row.proname ?? '', 费用类别: row.typename ?? '', 费用金额: amountOf(row) }),
  main: '费用金额',

  open(row) {
    const { id, costType, try_recordid } = row
    if (costType === 2) return openPage('/pages/user/approval/costArvDetailDevice', { id, costType, dType })
    if (isNew(row)) return openPage('/pages/user/approval/costArvDetailv2', { params: { id, try_recordid } })
    return openPage('/pages/user/approval/costArvDetail', { id, costType, dType })
  },
  decideElsewhere(row) { return row.costType === 2 && this.open(row, 0) },

  groupsOf: async rows => (rows.some(isNew) ? [] : askGroups(api.v3ApprovalExpenseBatchApprovalUser, rows.map(({ id }) => id))),
  needsApprover: true,
  isSigned: true,
  quickTags,

  /** A signature goes along with a refusal too, where one was drawn. */
  async decide(rows, decision) {
    const { isAgreed, remark: reason, next, signature } = decision
    const signed = signature ? { xfileid: await uploadSignature(signature) } : {}
    if (!rows.some(isNew)) {
      await api.v3ApprovalExpenseBatchSave({ type: Number(isAgreed), approval_data: next, reason, ...signed })
      return '操作成功'
    }
    const list = rows.map(({ id, try_recordid }) => ({ id, try_recordid }))
    const { message } = await api.expenseStatus({ list, status: statusOf(decision), reason, ...signed } satisfies TryDecision)
    return message || '操作成功'
  },
})
