import { listIn, listOf, recordOf, type Id, type Named, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { arrGetTotal } from '@/common/format/numbers'
import type { TableColumn } from '@/components/list/tableLines'
import { byState } from './cardState'
import { known, tons } from './texts'
import { recordIn, type CardFilter, type CardOptions } from './useCardArea'

/** Lets its holder draw material from the tanks of a project. */
export interface MaterialCardRow {
  id: number
  card_code: string
  /** Its holder. */
  name: string
  /** The tons that are left of each material. */
  material_name: { name: string; balance: Numeric }[]
  is_lock: Numeric
}

/** Each project comes with its own users. */
export async function readCardOptions(): Promise<CardOptions> {
  const project = listOf(await api.v2AppDeviceMaterialCard<(Named & { user?: Named[] })[]>())
  return { project, user: Object.fromEntries(project.map(({ id, user }) => [id, listIn(user)])) }
}

export const listCards = async ({ project_id, name }: CardFilter) =>
  byState(listOf(await api.v2AppDeviceMaterialCardList<MaterialCardRow[]>({ project_id, name })), ({ is_lock }) => is_lock)

export const materialsOn = ({ material_name }: MaterialCardRow) =>
  listIn(material_name).map(({ name, balance }) => `${known(name)}(${tons(balance)})`).join('、')

interface CardInfo {
  card_code?: string
  group_name?: string
  material_name?: string | unknown[]
  item_name?: string
  device?: string
  open_time?: string
}

export async function readCardInfo(card: { project_id?: string; id?: string }) {
  const info = recordOf(await api.v2AppDeviceCardInfo<CardInfo>(card))
  return {
    卡号: info.card_code ?? '',
    用户: info.group_name ?? '',
    可用材料类型: Array.isArray(info.material_name) ? '/' : info.material_name ?? '',
    所属项目: info.item_name ?? '',
    当前可使用设备: info.device ?? '',
    开卡时间: info.open_time ?? '',
  }
}

export interface CardPurchase {
  material_name?: string
  balance?: Numeric
  price?: Numeric
  type_name?: string
  time?: string
}

export const purchaseColumns: TableColumn<CardPurchase>[] = [
  { label: '材料类型', of: 'material_name' },
  { label: '材料数量(吨)', of: 'balance' },
  { label: '金额(元)', of: 'price' },
  { label: '类型', of: 'type_name' },
  { label: '时间', of: 'time' },
]

interface CardUse {
  device_code?: string
  material_name?: string
  balance?: Numeric
  time?: string
}

export const useColumns: TableColumn<CardUse>[] = [
  { label: '设备编号', of: 'device_code' },
  { label: '材料类型', of: 'material_name' },
  { label: '出货量(吨)', of: 'balance' },
  { label: '时间', of: 'time' },
]

type OneCard = { project_id?: Id; id?: number }

export const listPurchases = async (card: OneCard) =>
  recordIn(await api.v2AppDeviceMaterialRecordList<{ history: CardPurchase[] }>(card)).history ?? []

export async function readUses(card: OneCard) {
  const rows = recordIn(await api.v2AppDeviceCardUseRecord<{ history: CardUse[] }>(card)).history ?? []
  return { rows, total: arrGetTotal(rows, 'balance').toFixed(2) }
}
