import { listOf, settingsOf, type Id, type Named, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { arrGetTotal } from '@/common/format/numbers'
import type { TableColumn, TableGroup } from '@/components/list/tableLines'

interface ReceiveRow {
  supplier?: string
  device?: string
  material?: string
  receive_ton?: Numeric
  ticket_ton?: Numeric
  merge_level?: Numeric
}

type Column = TableColumn<ReceiveRow>
const supplier: Column = { label: '供应商', of: 'supplier', isLong: true }
const device: Column = { label: '设备编号', of: 'device' }
const material: Column = { label: '材料类型', of: 'material' }
const tons: Column[] = [{ label: '收料(吨)', of: 'receive_ton' }, { label: '小票数量(吨)', of: 'ticket_ton' }]

export const sortOrders = [
  { id: 1, name: '供应商+设备+材料类型', columns: [supplier, device, material, ...tons] },
  { id: 2, name: '设备+ 供应商+材料类型', columns: [device, supplier, material, ...tons] },
  { id: 3, name: '材料类型+设备+供应商', columns: [material, device, supplier, ...tons] },
]

interface StatisticsOptions {
  materials?: Named[]
  suppliers?: Named[]
}

/** Without a project there is nothing to choose or to show. */
export const readStatisticsOptions = async (project_id: Id) =>
  (project_id === '' ? {} : settingsOf(await api.v2AppDeviceReceiveStatFilterOptions<StatisticsOptions>({ project_id })))

export interface ReceiveFilter {
  project_id: Id
  materialmain_id: Id[]
  supplier_id: Id
}

export async function readStatistics(filter: ReceiveFilter) {
  const ask = api.v2AppDeviceReceiveStatList<{ record?: ReceiveRow[]; summary?: ReceiveRow }[]>
  const answer = filter.project_id === '' ? [] : listOf(await ask(filter))
  const groups = answer.map(({ record, summary }): TableGroup<ReceiveRow> =>
    ({ rows: record ?? [], subtotal: { '收料(吨)': summary?.receive_ton, '小票数量(吨)': summary?.ticket_ton } }))
  return { groups, total: arrGetTotal(answer.map(({ summary }) => ({ ton: summary?.receive_ton })), 'ton').toFixed(2) }
}
