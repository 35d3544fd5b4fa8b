import { listOf, rowsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { exports } from '@/common/exports'
import { arrGetTotal, formatMoney, toNumber } from '@/common/format'
import type { StatusQuery } from '@/components/list/StatusTabs.vue'
import { projectStatuses } from '@/features/project/projects'

/** 0 lists all; what is settled has no tab of its own. */
export const capitalTabs = [{ name: '全部', value: 0 }, ...projectStatuses.filter(({ value }) => value !== 3)]

export interface CapitalRow {
  id: Id
  proid: Id
  Name: string
  ContractName?: string | null
  InnCode?: string | null
  UpdateTime?: string | null
  status?: Numeric
}

/** Its settlement is complete. */
export const isClosed = ({ status }: CapitalRow) => Number(status) === 0

export const listCapitals = async ({ tab, ...query }: StatusQuery) =>
  rowsOf(await api.projectsettlementgetproject<CapitalRow[]>({ ...query, status: capitalTabs[tab]!.value }))

export const exportCapitals = (rows: readonly CapitalRow[], tab: number) =>
  exports('excel/capitalAll', { status: capitalTabs[tab]!.value, project_id: rows.map(({ id }) => id).join() })

/** What is owed for all projects together. */
interface CapitalQuery {
  search: string
  status: number | ''
}

export interface Overview {
  proid: Id
  proname: string
  /** What was settled; 0 until then, when the contract's amount stands for it. */
  money?: Numeric
  c_money?: Numeric
  receivable?: Numeric
  arrears?: Numeric
  bail?: Numeric
}

export const isSettled = ({ money }: Overview) => toNumber(money) !== 0
export const listOverviews = async (query: CapitalQuery) => listOf(await api.seecapital<Overview[]>(query))
export const exportOverviews = (query: CapitalQuery) => exports('excel/capital', query)

/** Contracts that aren't settled yet don't count among what was, or is owed. */
export function sumOverviews(rows: readonly Overview[]) {
  const settled = rows.filter(isSettled)
  const sum = (rows: readonly Overview[], field: keyof Overview) => formatMoney(arrGetTotal(rows, field))
  return {
    '结算额(元)': sum(settled, 'money'), '回款(元)': sum(rows, 'receivable'), '欠款(元)': sum(settled, 'arrears'), '保证金(元)': sum(rows, 'bail'),
  }
}
