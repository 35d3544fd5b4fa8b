import { listOf, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { byState } from './cardState'
import type { CardPurchase } from './materialCards'
import { known } from './texts'
import { optionsOf, type CardFilter, type CardOptions, type CardPicker } from './useCardArea'

export const shipmentPickers: CardPicker[] = [
  { label: '设备编号', field: 'deviceinout_id', kind: 'device' },
  { label: '材料类型', field: 'materialmain_id', kind: 'material_type' },
  { label: '用户', field: 'username', kind: 'user' },
  { label: '卡号', field: 'card_code', kind: 'card_code', toOption: (code: string) => ({ id: code, name: code }) },
]

/** What a tank has given out. */
interface ShipmentDevice {
  device_id: Id
  device_code: string
  tank_stock: Numeric
  materialmain?: { name: string; balance: Numeric; is_current?: boolean }[]
  card_total: Numeric
}

export const readShipmentOptions = async () => optionsOf(await api.v2AppDeviceBaseShipment<CardOptions>())
export const listShipments = async (filter: CardFilter) => listOf(await api.v2AppDeviceShipmentList<ShipmentDevice[]>(filter))

interface CardAtTank {
  deviceinout_card_id: Id
  materialmain_id: Id
  material_name: string
  is_current?: boolean
  username: string
  card_code: string
  is_refund_card: Numeric
  cur_card_surplus_weight: Numeric
  total_balance: Numeric
}

interface TankCards {
  name: string
  device_code: string
  project_id: Id
  deviceinout_id: Id
  record?: CardAtTank[]
}

export async function readTankCards({ project_id, device_id }: { project_id?: string; device_id?: string }) {
  const tank = recordOf(await api.v2AppDeviceShipmentDetail<TankCards>({ project_id, deviceinout_id: device_id }))
  return { ...tank, record: byState(tank.record ?? [], ({ is_refund_card }) => is_refund_card) }
}

export interface CardAtTankParams {
  project_id?: Id
  deviceinout_id?: Id
  deviceinout_card_id?: Id
  materialmain_id?: Id
}

interface CardHistory<Row> {
  name: string
  device_code: string
  material_name: string
  card_code: string
  username: string
  total_balance: Numeric
  record?: Row[]
}

export interface Shipment {
  time?: string
  balance?: Numeric
}

const historyOf = <Row>(history: CardHistory<Row>) => ({
  ...history,
  rows: history.record ?? [],
  about: [
    known(history.device_code),
    `材料类型：${known(history.material_name)}`,
    `卡号:${known(history.card_code)}`,
    `用户：${known(history.username)}`,
  ].join('｜'),
})

export const readShipments = async (card: CardAtTankParams) =>
  historyOf(recordOf(await api.v2AppDeviceShipmentCardUsed<CardHistory<Shipment>>(card)))
export const readPurchasesAtTank = async (card: CardAtTankParams) =>
  historyOf(recordOf(await api.v2AppDevicePickMaterialList<CardHistory<CardPurchase>>(card)))
