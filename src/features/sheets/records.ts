import { api } from '@/common/api'
import { recordOf, rowsOf, type Id, type Numeric, type PageQuery } from '@/common/answers'
import { exportExcel, fetchFile, saveExport } from '@/common/exports'
import { p } from '@/common/p'
import { getImg } from '@/common/pictures'
import { glance } from '@/common/request'
import { readFile, removeFile } from '@/kit/files'
import { openAddress, openPage } from '@/kit/pages'
import { readSpreadsheet } from './spreadsheet'
import type { AcceptanceContext, FormAddress } from './workbook'

/** A form that was filled in for a part, as the list of its document shows it. */
export interface FormRecord {
  id: Id
  name: string
  time: string
  excel_file: string
  is_use_original_record?: Numeric
  /** Without an id there is none yet. */
  original_record?: { id?: Id; excel_file?: string } | null
  is_witness_record?: Numeric
}

export const listRecords = async (query: AcceptanceContext & PageQuery) =>
  rowsOf(await api.v3AppProjectAcceptanceDataList<FormRecord[]>(query))

/** Whether somebody has filled it in already. Where nobody can tell, that keeps no one from doing so. */
export const isFilledIn = async (context: AcceptanceContext) =>
  Boolean((await glance(() => listRecords({ ...context, pagenum: 1, pagesize: 1 })))?.rows.length)

/** Opens a new form, or what a record was filled in with. */
export async function openForm(context: AcceptanceContext, more: Partial<AcceptanceContext> = {}, original?: 1) {
  const params: FormAddress = { info: { ...context, ...more }, original }
  if (context.app_target_url) await openAddress(context.app_target_url, params)
}

/** A record that says who has seen how the samples behind a form were taken. */
export interface WitnessRow {
  name: string
  time?: string | null
  is_generated?: Numeric
  excel_file?: string
  project_acceptance_data_id: Id
  witness_record_index: number
}

export const listWitnessRecords = async ({ project_acceptance_data_id }: AcceptanceContext) =>
  rowsOf(await api.v3AppProjectAcceptanceDataWitnessRecord<WitnessRow[]>({ project_acceptance_data_id }))

/** Files lie on the web or at a path of the server, nowhere else. */
function addressOf(file = '') {
  if (/^(https?:\/)?\//i.test(file)) return getImg(file)
  p.t('文件不存在')
  throw new Error('The server names no file')
}

export const downloadFile = async (file?: string) => saveExport(addressOf(file), 500)
export const openElsewhere = async (file?: string) => exportExcel(addressOf(file))

export const openPreview = (excel_file?: string) => openPage('/pages/production/preview', { excel_file })

/** A file to look at. Without sheets it needs another app. */
export async function readPreview(excel_file: string | undefined, request: object | undefined) {
  const address = excel_file || (request && recordOf(await api.v2AppExcelExamineDocuments<{ url?: string }>(request)).url)
  const path = await fetchFile(addressOf(address))
  const file = await readFile(path)
  await removeFile(path)
  // What some network says in the server's place.
  if (!file.size || /^text|json/.test(file.type)) throw new Error('This is no document')
  return { address, sheets: await readSpreadsheet(file).catch(() => []) }
}
