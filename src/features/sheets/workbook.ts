import { callByName, cellChoices, sheetReads, sheetSubmits } from '@/common/api'
import type { Id } from '@/common/api/operation'
import { isSet, listOf, recordOf } from '@/common/answers'
import { p } from '@/common/p'
import type { CapacityItem } from './calculateInspectionCellData'
import { bandsOf, readCell, type Cell, type CellOption, type CellPhoto, type CellValue, type CellValues, type FormCell } from './cell'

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
  resource_number?: Id
}

/** How a page names the form that it opens. */
export interface FormAddress {
  info: AcceptanceContext
  /** What was written on site, which lies behind a record. */
  original?: Id
  /** The operations of a form that belongs to no document. */
  apiPath?: string
  submitPath?: string
}

export interface SheetTab {
  name: string
  /** The key of its values. */
  pinyin: string
}

interface SheetAnswer {
  excel_data?: FormCell[] | null
  column_total?: Id
  resource_number?: Id
  acceptance_document_description?: string | null
  unit?: string[] | null
  sheet_name?: SheetTab[] | null
  is_landscape_mode?: unknown
}

type Operations = Omit<FormAddress, 'info'>

const { acceptanceDocumentSupportLibraryExcelDataLat } = sheetReads
const { acceptanceDocumentStoreSupportLibraryExcelData } = sheetSubmits

function readWith({ original, apiPath }: Operations, params: object) {
  if (original) return sheetReads.v2AppAcceptanceOriginalRecordReadSheetData<SheetAnswer>(params)
  if (!apiPath) return sheetReads.v3AppAcceptanceDocumentGetExcelDataLat<SheetAnswer>(params)
  return callByName<SheetAnswer>({ acceptanceDocumentSupportLibraryExcelDataLat }, apiPath, params)
}

export function submitSheets(
  { original, apiPath, submitPath = '' }: Operations, context: AcceptanceContext, content: Record<string, CellValues>, symbol_id: Id[],
) {
  const params = { ...context, content: p.deepEscapePUA(content), symbol_id }
  if (original) return sheetSubmits.v3AppAcceptanceDocumentStoreOriginalRecordExcelData(params)
  if (!apiPath) return sheetSubmits.v3AppAcceptanceDocumentStoreExcelData(params)
  return callByName({ acceptanceDocumentStoreSupportLibraryExcelData }, submitPath, params)
}

/** One sheet of a form; without a name its first. */
export async function readSheet(operations: Operations, context: AcceptanceContext, name: string | null = null) {
  const answer = recordOf(await readWith(operations, { ...context, sheet_name: name }))
  const columns = Number(answer.column_total) || 1
  const cells = (answer.excel_data ?? []).map(readCell)
  return {
    tabs: answer.sheet_name ?? [],
    columns,
    bands: bandsOf(cells, columns),
    cells: Object.fromEntries(cells.map(cell => [cell.position, cell])),
    resourceNumber: answer.resource_number,
    notes: answer.acceptance_document_description ?? '',
    units: (answer.unit ?? []).map(value => ({ value })),
    isLandscape: isSet(answer.is_landscape_mode) || answer.is_landscape_mode === true,
  }
}

export const readOptions = async ({ method = '', relatedFields }: Cell, { acceptance_document_id }: AcceptanceContext) =>
  listOf(await callByName<CellOption[]>(cellChoices, method, {
    acceptance_document_id, excel_pos_relate_field: relatedFields, method,
  }))

export const readCapacities = async ({ event: method = '' }: Cell, { acceptance_document_id }: AcceptanceContext) =>
  listOf(await callByName<CapacityItem[]>(cellChoices, method, { acceptance_document_id, method }))

/** What cells hold before anybody has changed them. Fixed ones belong to the form itself. */
export const startsOf = (cells: Record<string, Cell>): CellValues => Object.fromEntries(
  Object.values(cells).filter(({ kind }) => kind !== 'fixed').map(({ position, start }) => [position, start]))

/** Photos go without what only the phone knows of them, and not before they are up. */
export function toSend(value: CellValue): CellValue {
  if (typeof value !== 'object') return value
  const sent = (photos: CellPhoto[]) => photos.filter(({ xfileid }) => xfileid)
    .map(photo => p.removeKeysFromObject(photo, ['id', 'type', 'remark', 'status', 'cover']) as CellPhoto)
  return { allFile: sent(value.allFile), fileList: sent(value.fileList) }
}
