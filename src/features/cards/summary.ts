import { listOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import type { CellText, Sums, TableColumn, TableGroup } from '@/components/list/tableLines'
import { optionsOf, type CardFilter, type CardOptions, type CardPicker } from './useCardArea'

/** One material in all tanks of a project. */
interface MaterialTotal {
  materialmain_id: Id
  materialmain_name: string
  clout_balance: Numeric
  device?: string[]
  receive_balance: Numeric
  material_used_balance: Numeric
}

export const readSummaryOptions = async () => optionsOf(await api.v2AppDeviceMaterialSummaryBaseData<CardOptions>())
export const listMaterialTotals = async ({ project_id }: CardFilter) =>
  listOf(await api.v2AppDeviceMaterialSummary<MaterialTotal[]>({ project_id }))

type Row = Record<string, CellText>

/** A table of the statistics: what narrows it, and how its answer is laid out. */
export interface SummaryKind {
  readOptions: () => Promise<CardOptions>
  pickers: CardPicker[]
  columns: TableColumn<Row>[]
  /** The label of the figure that one looks for, where it stands far to the right. */
  upTo?: string
  ask: (filter: CardFilter) => Promise<TableGroup<Row>[]>
}

/** The sums of a group stand beside its rows, under names of their own. */
const grouped = <Summary>(ask: typeof api.v2AppSupportUserList, sumsOf: (summary?: Summary) => Sums) => async (filter: CardFilter) =>
  listOf(await ask<{ record?: Row[]; summary?: Summary }[]>(filter))
    .map(({ record, summary }) => ({ rows: record ?? [], subtotal: sumsOf(summary) }))

const material = { label: '材料类型', field: 'materialmain_id', kind: 'material' }
const materialType = { ...material, field: 'material_type' }
const device = { label: '设备编号', field: 'deviceinout_id', kind: 'device' }
const user = { label: '用户', field: 'username', kind: 'user' }

const columnsOf = (fields: Record<string, string>): TableColumn<Row>[] => Object.entries(fields).map(([label, of]) => ({ label, of }))

export const summaryKinds = {
  材料统计汇总: {
    readOptions: readSummaryOptions,
    pickers: [
      {
        ...material,
        toOption: ({ materialmain_id, materialmain_name }: Record<string, string>) => ({ id: materialmain_id!, name: materialmain_name! }),
      },
      { ...device, toOption: ({ deviceinout_id, device_code }: Record<string, string>) => ({ id: deviceinout_id!, name: device_code! }) },
    ],
    columns: columnsOf({
      '材料类型': 'materialmain_name',
      '设备编号': 'device_code',
      '收料数量(吨)': 'receive_balance',
      '材料用量(吨)': 'material_used_balance',
      '罐内存量(吨)': 'clout_balance',
    }),
    ask: grouped(api.v2AppDeviceMaterialSummaryList, (summary?: Row) => ({
      '收料数量(吨)': summary?.receive_balance_summary,
      '材料用量(吨)': summary?.material_used_balance_summary,
      '罐内存量(吨)': summary?.clout_balance_summary,
    })),
  },
  材料使用明细: {
    readOptions: async () => optionsOf(await api.v2AppDeviceMaterialDetailBaseData<CardOptions>()),
    pickers: [
      material,
      device,
      user,
      {
        label: '卡号',
        field: 'deviceinout_card_id',
        kind: 'card',
        toOption: ({ deviceinout_card_id, card_code }: Record<string, string>) => ({ id: deviceinout_card_id!, name: card_code! }),
      },
    ],
    columns: columnsOf({
      '材料类型': 'materialmain_name',
      '设备编号': 'device_code',
      '用户': 'group_name',
      '卡号': 'card_code',
      '当前卡存量(吨)': 'cur_card_balance',
      '出货量(吨)': 'used_balance',
      '时间': 'time',
    }),
    upTo: '出货量(吨)',
    ask: async filter => [{ rows: listOf(await api.v2AppDeviceMaterialDetailList<Row[]>(filter)) }],
  },
  用户统计: {
    readOptions: async () => optionsOf(await api.v2AppSupportQueryUserBaseData<CardOptions>()),
    pickers: [
      user,
      materialType,
      device,
      {
        label: '卡号',
        field: 'card_code',
        kind: 'card',
        toOption: ({ card_code }: Record<string, string>) => ({ id: card_code!, name: card_code! }),
      },
    ],
    columns: columnsOf({
      '用户': 'group_name',
      '卡号': 'card_code',
      '材料类型': 'material_name',
      '设备编号': 'device_code',
      '出料前(吨)': 'clq_balance',
      '出料后(吨)': 'clh_balance',
      '出料(吨)': 'cl_balance',
      '时间': 'time',
    }),
    upTo: '出料(吨)',
    ask: grouped(api.v2AppSupportUserList, (summary?: Row) =>
      ({ '出料前(吨)': summary?.clq_summary, '出料后(吨)': summary?.clh_summary, '出料(吨)': summary?.cl_summary })),
  },
  供应商供料明细: {
    readOptions: async () => optionsOf(await api.v2AppSupportQuerySupportBaseData<CardOptions>()),
    pickers: [{ label: '供应商', field: 'materialsupport_id', kind: 'support' }, materialType],
    columns: columnsOf({ '供应商': 'materialsupport_name', '材料类型': 'material_name', '收料(吨)': 'receive_balance', '时间': 'time' }),
    ask: grouped(api.v2AppSupportSupportList, (summary?: Numeric) => ({ '收料(吨)': summary })),
  },
} satisfies Record<string, SummaryKind>
