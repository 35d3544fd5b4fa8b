import { listOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import type { TableColumn } from '@/components/list/tableLines'
import { yuan } from './buying'

interface StockRow {
  materialtype: Id
  typename: string
  num?: Numeric
}

export const listStock = async () => listOf(await api.repertorylist<StockRow[]>())

/** What came into store or went out of it. */
interface StockMove {
  typename?: string
  num?: Numeric
  price?: Numeric
  total?: Numeric
  company?: string
  source?: string
  proname?: string
  username?: string
  addtime?: string
}

const kind: TableColumn<StockMove> = { label: '类型', of: 'typename' }
const project: TableColumn<StockMove> = { label: '项目名称', of: 'proname', isLong: true }
const bill: TableColumn<StockMove>[] = [
  { label: '数量', of: 'num' },
  { label: '单价', of: ({ price }) => yuan(price) },
  { label: '总价', of: ({ total }) => yuan(total) },
  { label: '供应商', of: 'company', isLong: true },
]
const time: TableColumn<StockMove> = { label: '时间', of: 'addtime' }

export const stockTabs = [
  {
    name: '入库列表',
    ask: api.repertorywarehouse<StockMove[]>,
    columns: [kind, ...bill, { label: '采购来源', of: 'source', isLong: true }, project, { label: '操作人', of: 'username' }, time],
  },
  { name: '出货列表', ask: api.repertoryuselist<StockMove[]>, columns: [kind, project, ...bill, { label: '收料人', of: 'username' }, time] },
] satisfies { name: string; ask: unknown; columns: TableColumn<StockMove>[] }[]

export const listMoves = async (tab: number, materialtype?: Id) => listOf(await stockTabs[tab]!.ask({ materialtype }))
