import type { Making } from '@/common/addOnce'
import { callByName, cellChoices } from '@/common/api'
import { isSet, listIn, listOf, recordOf, type Id, type Numeric } from '@/common/answers'
import type { Answer } from '@/common/request'
import type { CapacityItem } from './calculateInspectionCellData'
import { bandsOf, type Cell, type CellOption, type CellPhotos, type CellValues, type FormCell } from './cell'
import type { Rule } from './cellLinks'

/** For which part of a project which form is filled in. Pages hand it on as it is, with what they know besides. */
export interface AcceptanceContext {
  project_id: Id
  province_id?: Id
  acceptance_document_id?: Id
  inspection_part_name?: string
  inspection_part_id?: Id
  part_tag_id?: Id[]
  app_target_url?: string
  sheet_name?: string | null
  support_name?: string
  building_id?: Id
  /** The record that is changed. */
  project_acceptance_data_id?: Id
  witness_record_index?: number
  resource_number?: Numeric
}

/** Somebody may change it at the same time. */
export const isStored = ({ project_acceptance_data_id }: AcceptanceContext) => Boolean(project_acceptance_data_id)

/** How a page names the form that it opens. */
export interface FormAddress {
  info: AcceptanceContext
  /** What was written on site, which lies behind a record. */
  original?: Numeric
  /** The operations of a form that belongs to no document. */
  apiPath?: string
  submitPath?: string
}

export interface SheetTab {
  name: string
  /** The key of its values. */
  pinyin: string
}

export interface SheetAnswer {
  excel_data?: FormCell[] | null
  column_total?: Numeric
  resource_number?: Numeric
  acceptance_document_description?: string | null
  unit?: string[] | null
  sheet_name?: SheetTab[] | null
  is_landscape_mode?: unknown
}

/** What was put into a form, and the special signs in it. */
export interface Filled {
  /** By the keys of its sheets, and in each by cell. */
  content: Record<string, Record<string, unknown>>
  symbol_id: Id[]
}

/** What one kind of these forms does in a way of its own. */
export interface FormKind {
  /** Tells its drafts apart from those of another form about the same record. */
  name?: string
  read: (context: AcceptanceContext, sheet?: string | null) => Promise<Answer<SheetAnswer>>
  readCell: (cell: FormCell) => Cell
  followTyping?: Rule
  followLeaving: Rule
  toSend: (photos: CellPhotos) => object
  /** What a new one is made by, for its draft. */
  makes?: (context: AcceptanceContext) => Making
  submit: (context: AcceptanceContext, collect: () => Promise<Filled>) => Promise<unknown>
}

/** The narrowest field that one can hit, in rpx: like a key of the phone's keyboard. */
const FINGER = 62

/** One sheet of a form; without a name its first. */
export async function readSheet({ read, readCell }: FormKind, context: AcceptanceContext, name?: string) {
  const answer = recordOf(await read(context, name))
  const columns = Number(answer.column_total) || 1
  const cells = (answer.excel_data ?? []).map(readCell)
  const narrowest = Math.min(columns, ...cells.filter(({ kind }) => kind !== 'fixed').map(cell => cell.columns))
  return {
    tabs: answer.sheet_name ?? [],
    widths: Array<number>(columns).fill(FINGER / narrowest),
    bands: bandsOf(cells, columns),
    cells: Object.fromEntries(cells.map(cell => [cell.position, cell])),
    resourceNumber: answer.resource_number,
    notes: answer.acceptance_document_description ?? '',
    units: listIn(answer.unit).map(value => ({ value })),
    isLandscape: isSet(answer.is_landscape_mode) || answer.is_landscape_mode === true,
  }
}

export const readOptions = async ({ method = '', relatedFields }: Cell, { acceptance_document_id }: AcceptanceContext) =>
  listOf(await callByName<CellOption[]>(cellChoices, method, {
    acceptance_document_id, excel_pos_relate_field: relatedFields, method,
  }))

export const readCapacities = async ({ event: method = '' }: Cell, { acceptance_document_id }: AcceptanceContext) =>
  listOf(await callByName<CapacityItem[]>(cellChoices, method, { acceptance_document_id, method }))

/** What cells hold before anybody has changed them. Fixed ones belong to the form itself, and batches begin with none. */
export const startsOf = (cells: Record<string, Cell>): CellValues => Object.fromEntries(
  Object.values(cells).flatMap(({ kind, position, start }) =>
    (kind === 'fixed' || (kind === 'capacities' && start === '') ? [] : [[position, start]])))
