import { rowWith, settingsOf, type Id } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { toNumber } from '@/common/format'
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

function conditionOf({ id, symbol = '', leave_days, sum_type }: TemplateEntry, type: number): Condition {
  const [value1 = '', value2 = ''] = String((comparesDays(type) ? leave_days : sum_type) ?? '').split('-')
  return { id, symbol, value1, value2 }
}

export const beginCondition = (): Condition => ({ symbol: '', value1: '', value2: '' })
export const readCondition = async (id: Id, branch: Branch) =>
  conditionOf(rowWith(id, (await readTemplate(branch)).columns.flatMap(([head]) => head ?? [])), branch.type)

/** No request lies between the two values. */
export const isImpossible = ({ symbol, value1, value2 }: Condition) => symbol === RANGE && toNumber(value2) < toNumber(value1)

export const listSymbols = async () =>
  settingsOf(await api.orgTryFlowBase<{ symbol: { type: string; type_name: string }[] }>()).symbol ?? []

const fieldsOf = ({ symbol, value1, value2 }: Condition, branch: Branch) => ({
  ...branch, symbol, value1: toNumber(value1), ...(symbol === RANGE && { value2: toNumber(value2) }),
})

const changeCondition = (id: number, fields: ReturnType<typeof fieldsOf>) => api.orgTryNodeDefine({ ...fields, id })

export const addCondition = addOnce('条件', {
  toSend: fieldsOf,
  send: api.orgTryNodeDefine,
  list: async branch => (await readTemplate(branch)).columns.flatMap(([head]) => (head ? [conditionOf(head, branch.type)] : [])),
  showsEnough: true,
  change: ({ id }, fields) => changeCondition(id!, fields),
})

export const saveCondition = (condition: Condition, branch: Branch) =>
  (condition.id ? changeCondition(condition.id, fieldsOf(condition, branch)) : addCondition(condition, branch))
