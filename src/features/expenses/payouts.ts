import { listOf, settingsOf, type Id, type Numeric, type PageQuery } from '@/common/answers'
import { api } from '@/common/api'
import { ownPlace } from '@/features/account/userRecord'

export const payoutTabs = ['未发放', '已发放', '已收到'].map((label, value) => ({ label, value }))
export const isPaid = (status: number) => status === 1

/** A claim on its way to being paid. */
export interface Payout {
  id: Id
  addtime?: string
  proname?: string
  typename?: string
  total?: Numeric
  /** Whether the viewer has made it. */
  is_myself?: boolean | Numeric
  username?: string
  updatetime?: string | null
  /** 3: paid, and the money hasn't arrived. */
  is_give_out_status?: Numeric
  voucher?: { content?: string | null; thumb_url?: string[] | null } | null
}

interface PayoutQuery {
  status: number
  search: string
}

export async function listPayouts({ status, ...query }: PayoutQuery & { year: Numeric } & PageQuery) {
  const { items, total } = settingsOf(await api.expenseGrant<{ items?: Payout[] | null; total?: Numeric }>({
    ...query, is_give_out_status: status, ...ownPlace(),
  }))
  return { rows: items ?? [], count: Number(total) || 0 }
}

interface YearTotal {
  year: Numeric
  name: string
  value: Numeric
}

export const listYears = async ({ status, search }: PayoutQuery) =>
  listOf(await api.expenseGrantYearTotalMoneyNew<YearTotal[]>({ is_give_out_status: status, search, ...ownPlace() }))
    .map(({ year, name, value }) => ({ id: year, name: `${year}年`, option: `${name}（总额：${value}元）` }))

export const confirmReceipt = ({ id }: Payout) => api.expenseUpExpenseGiveOut({ expense_id: id })
