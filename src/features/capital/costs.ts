import { listOf, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { arrGetTotal } from '@/common/format'
import type { CellText, Sums, TableColumn, TableGroup } from '@/components/list/tableLines'
import { openPage } from '@/kit/pages'

interface Costs {
  contractname: string
  total: Numeric
  user: Numeric
  material: Numeric
  device: Numeric
  business: Numeric
  other: Numeric
}
export const readCosts = async (proid: Id) => recordOf(await api.projectsettlementcost<Partial<Costs>>({ proid }))

/** One kind of what a project costs: all that `CostTable` has to know. */
export interface CostKind<Row> {
  ask(id: Id): Promise<readonly TableGroup<Row>[]>
  columns: readonly TableColumn<Row>[]
  sum(rows: readonly Row[]): Sums
  empty: string
  open?(row: Row): unknown
}

type Field<Row> = (row: Row) => CellText
const known = <Row>(read: Field<Row>): Field<Row> => row => read(row) || '--'

const flat = <Row>(rows: readonly Row[]) => (rows.length ? [{ rows }] : [])

/** Each row bears the name of its group. */
const grouped = <Row extends object>(
  groups: readonly { name?: string; typename?: string; child?: Row[] | null }[], subtotal: (rows: readonly Row[]) => Sums,
) => groups.map(({ name, typename, child }) => {
  const rows = (child ?? []).map(row => ({ group: name || typename, ...row }))
  return { rows, subtotal: subtotal(rows) }
})

interface Month {
  id: Id
  time: string
  num?: Numeric
  total?: Numeric
}
export const labour: CostKind<Month> = {
  ask: async proid => flat(listOf(await api.userworkmonthcost<Month[]>({ proid }))),
  columns: [
    { label: '时间', of: known(({ time }) => time) }, { label: '总出勤人数', of: known(({ num }) => num) }, { label: '总工资', of: 'total' },
  ],
  sum: rows => ({ 时间: '工资总计', 总工资: arrGetTotal(rows, 'total') }),
  empty: '暂无人工成本',
  open: ({ id, time }) => openPage('/pages/project/projectCost/otherMonthCost', { id, time }),
}

interface Wage {
  username?: string
  full?: Numeric
  attendance_day?: Numeric
  money?: Numeric
}
export const labourOfMonth: CostKind<Wage> = {
  ask: async id => flat(listOf(await api.userworkmonthdetail<Wage[]>({ id }))),
  columns: [
    { label: '姓名', of: 'username' }, { label: '全勤天数', of: 'full' }, { label: '出勤天数', of: 'attendance_day' }, { label: '工资', of: 'money' },
  ],
  sum: rows => ({ 姓名: '费用总计', 工资: arrGetTotal(rows, 'money') }),
  empty: '暂无人工成本',
}

interface Receipt {
  group?: string
  ReceiveCount?: Numeric
  price?: Numeric
  total?: Numeric
  username?: string
  ReceiveTime?: string
}
export const material: CostKind<Receipt> = {
  ask: async proid => grouped(listOf(await api.materialdealapplycost<{ name?: string; child?: Receipt[] }[]>({ proid })), rows => ({
    材料名称: '小计', 收料数量: arrGetTotal(rows, 'ReceiveCount'), 总价: arrGetTotal(rows, 'total'),
  })),
  columns: [
    { label: '材料名称', of: known(({ group }) => group) },
    { label: '收料数量', of: 'ReceiveCount' },
    { label: '发货单价', of: 'price' },
    { label: '总价', of: 'total' },
    { label: '申请人', of: known(({ username }) => username) },
    { label: '收料时间', of: known(({ ReceiveTime }) => ReceiveTime) },
  ],
  sum: rows => ({ 材料名称: '总价合计', 总价: arrGetTotal(rows, 'total') }),
  empty: '暂无材料成本',
}

interface DeviceCost {
  id: Id
  group?: string
  money?: Numeric
  addtime?: string
}
export const device: CostKind<DeviceCost> = {
  ask: async proid => grouped(listOf(await api.deviceprojectdevice<{ typename?: string; child?: DeviceCost[] }[]>({ proid })), rows => ({
    类别: '小计', 费用: arrGetTotal(rows, 'money'),
  })),
  columns: [
    { label: '类别', of: known(({ group }) => group) }, { label: '费用', of: 'money' }, { label: '时间', of: known(({ addtime }) => addtime) },
  ],
  sum: rows => ({ 类别: '费用总计', 费用: arrGetTotal(rows, 'money') }),
  empty: '暂无机械成本',
  open: ({ id }) => openPage('/pages/cost/testcostHisDetail', { id, costType: 2 }),
}

interface Expense {
  id: Id
  typename?: string
  total?: Numeric
  addtime?: string
}
const expenses = {
  columns: [
    { label: '费用类别', of: known(({ typename }: Expense) => typename) },
    { label: '费用金额', of: 'total' },
    { label: '时间', of: known(({ addtime }: Expense) => addtime) },
  ],
  sum: rows => ({ 费用类别: '费用总计', 费用金额: arrGetTotal(rows, 'total') }),
  open: ({ id }) => openPage('/pages/cost/testcostHisDetail', { id, costType: 1 }),
} satisfies Partial<CostKind<Expense>>

export const business: CostKind<Expense> = {
  ...expenses,
  ask: async proid => grouped(listOf(await api.expensebusiness<{ child?: Expense[] }[]>({ proid })), rows => ({
    费用类别: '小计', 费用金额: arrGetTotal(rows, 'total'),
  })),
  empty: '暂无业务成本',
}
export const other: CostKind<Expense> = {
  ...expenses,
  ask: async proid => flat(listOf(await api.expenseother<Expense[]>({ proid }))),
  empty: '暂无其他成本',
}
