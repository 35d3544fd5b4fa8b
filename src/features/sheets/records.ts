import { api } from '@/common/api'
import type { Id } from '@/common/api/operation'
import { rowsOf } from '@/common/answers'
import { exportExcel, saveExport } from '@/common/exports'
import { p } from '@/common/p'
import { openAddress } from '@/kit/pages'
import type { AcceptanceContext, FormAddress } from './workbook'

/** A form that was filled in for a part, as the list of its document shows it. */
export interface FormRecord {
  id: Id
  name: string
  time: string
  excel_file: string
  is_use_original_record?: Id
  /** Without an id there is none yet. */
  original_record?: { id?: Id; excel_file?: string } | null
  is_witness_record?: Id
}

export const listRecords = async (query: AcceptanceContext & { pagenum: number; pagesize: number }) =>
  rowsOf(await api.v3AppProjectAcceptanceDataList<FormRecord[]>(query))

/** Opens a new form, or what a record was filled in with. */
export async function openForm(context: AcceptanceContext, more: Partial<AcceptanceContext> = {}, original?: 1) {
  const params: FormAddress = { info: { ...context, ...more }, original }
  if (context.app_target_url) await openAddress(context.app_target_url, params)
}

/** A record that says who has seen how the samples behind a form were taken. */
export interface WitnessRow {
  name: string
  time?: string | null
  is_generated?: Id
  excel_file?: string
  project_acceptance_data_id: Id
  witness_record_index: number
}

export const listWitnessRecords = async ({ project_acceptance_data_id }: AcceptanceContext) =>
  rowsOf(await api.v3AppProjectAcceptanceDataWitnessRecord<WitnessRow[]>({ project_acceptance_data_id }))

/** Files lie on the web or at a path of the server, nowhere else. */
const fileWith = (open: (url: string) => Promise<void>) => async (file = '') => {
  if (/^(https?:\/)?\//i.test(file)) await open(p.getImg(file))
  else p.t('文件不存在')
}

export const showFile = fileWith(exportExcel)
export const downloadFile = fileWith(url => saveExport(url, 500))
