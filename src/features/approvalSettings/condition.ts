import { settingsOf } from '@/common/answers'
import { api } from '@/common/api'
import { toNumber } from '@/common/format'
import { addOnce } from '@/common/saving'
import { ApprovalFlowType } from '@/features/approvalFlow/tryFlow'
import type { TemplateKind, TemplatePlace } from './template'
import { readTemplate } from './useTemplate'
import type { TemplateEntry } from './util'

/** The branch whose condition is set: a new one comes last. */
export type Branch = TemplatePlace & TemplateKind & { priority: number }

export interface Condition {
  /** Absent for a new branch. */
  id?: number
  symbol: string
  value1: string
  /** Only of a range. */
  value2: string
}

/** Between two values. */
export const RANGE = '&'

/** All other requests are compared by their amount. */
export const comparesDays = (type: unknown) => Number(type) === ApprovalFlowType.leave

export function conditionOf({ id, symbol = '', leave_days, sum_type }: TemplateEntry, type: number): Condition {
  const [value1 = '', value2 = ''] = String((comparesDays(type) ? leave_days : sum_type) ?? '').split('-')
  return { id, symbol, value1, value2 }
}

/** No request lies between the two values. */
export const isImpossible = ({ symbol, value1, value2 }: Condition) => symbol === RANGE && toNumber(value2) < toNumber(value1)

export const listSymbols = async () =>
  settingsOf(await api.orgTryFlowBase<{ symbol: { type: string; type_name: string }[] }>()).symbol ?? []

export const saveCondition = addOnce(({ value1, value2, ...condition }: Condition, branch: Branch) => api.orgTryNodeDefine({
  ...condition,
  value1: toNumber(value1),
  ...(condition.symbol === RANGE && { value2: toNumber(value2) }),
  ...branch,
}), async ({ id, symbol, value1, value2 }, branch) =>
  !id && (await readTemplate(branch)).columns.flat().some(entry => {
    const other = conditionOf(entry, branch.type)
    return other.symbol === symbol && [[other.value1, value1], [other.value2, value2]].every(([a, b]) => toNumber(a) === toNumber(b))
  }))
