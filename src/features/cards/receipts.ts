import { listOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { arrGetTotal, toNumber } from '@/common/format/numbers'
import type { Sums, TableColumn, TableGroup } from '@/components/list/tableLines'
import { optionsOf, type CardFilter, type CardOptions, type CardPicker } from './useCardArea'

export const receiptPickers: CardPicker[] = [
  { label: '材料类型', field: 'material_type', kind: 'material_type' },
  { label: '设备编号', field: 'deviceinout_id', kind: 'device' },
]

/** Material that came into a tank. */
export interface Receipt {
  id: number
  project_id: Id
  materialmain_id: Id
  materialmain_name: string
  device_code: string
  company: string
  receipt_date: string
  receipt_user_name: string
  material_receipt_before_balance: Numeric
  material_receipt_after_balance: Numeric
  material_receipt_balance: Numeric
  /** What the delivery ticket says. */
  ticket_balance: Numeric
  /** Set on what was merged from several. */
  merge_level?: Numeric
}

const figures = [
  ['收料前(吨)', 'material_receipt_before_balance'],
  ['收料后(吨)', 'material_receipt_after_balance'],
  ['收料(吨)', 'material_receipt_balance'],
  ['小票数量(吨)', 'ticket_balance'],
] as const

export const receiptColumns: TableColumn<Receipt>[] = [
  { label: '设备编号', of: 'device_code' },
  { label: '材料类型', of: 'materialmain_name' },
  { label: '供应商', of: 'company', isLong: true },
  { label: '收料日期', of: 'receipt_date' },
  { label: '收料员', of: 'receipt_user_name' },
  ...figures.map(([label, of]) => ({ label, of })),
]

type Material = Pick<Receipt, 'materialmain_id' | 'materialmain_name'>

export const readReceiptOptions = async () => optionsOf(await api.v2AppDeviceReceiptMaterialBaseData<CardOptions>())

export async function listReceipts(filter: CardFilter) {
  const materials = listOf(await api.v2AppDeviceReceiptMaterial<(Material & { record?: Receipt[] })[]>(filter))
  return byMaterial(materials.flatMap(({ record, materialmain_id, materialmain_name }) =>
    (record ?? []).map(receipt => ({ ...receipt, project_id: filter.project_id, materialmain_id, materialmain_name }))))
}

/** The server may send one material in several parts. */
export function byMaterial(receipts: readonly Receipt[]): TableGroup<Receipt>[] {
  const groups: Record<string, Receipt[]> = {}
  for (const receipt of receipts) (groups[receipt.materialmain_name] ??= []).push(receipt)
  return Object.entries(groups).map(([name, rows]) => ({ rows, subtotal: { 设备编号: `${name}汇总`, ...sumsOf(rows) } }))
}

const sumsOf = (rows: readonly Receipt[]): Sums =>
  Object.fromEntries(figures.map(([label, field]) => [label, arrGetTotal(rows, field).toFixed(2)]))

export const isMerged = ({ merge_level }: Pick<Receipt, 'merge_level'>) => Boolean(Number(merge_level ?? 0))

/** What can be done with the chosen ones. */
export function choiceOf(chosen: readonly Receipt[]) {
  const [first] = chosen
  if (!first || (chosen.length === 1 && !isMerged(first))) return 'none'
  if (chosen.length === 1) return 'merged'
  const isAlike = ({ device_code, materialmain_name, company }: Receipt) =>
    device_code === first.device_code && materialmain_name === first.materialmain_name && company === first.company
  return chosen.every(isAlike) ? 'alike' : 'different'
}

const namesOf = (chosen: readonly Receipt[]) =>
  ({ materialmain_id: chosen[0]!.materialmain_id, device_id: chosen[0]!.device_code, id: chosen.map(({ id }) => id) })

export const merge = (chosen: readonly Receipt[]) => api.v2AppDeviceMergeByIds(namesOf(chosen))
export const part = (merged: Receipt) => api.v2AppDeviceRestoreMerge(namesOf([merged]))

export const correctTicket = ({ project_id, id }: Receipt, typed: string) =>
  api.v2AppDeviceAddReceiptMaterialBalance({ project_id, deviceinout_card_material_record_id: id, balance: toNumber(typed) })
