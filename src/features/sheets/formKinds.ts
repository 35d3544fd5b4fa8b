import { callByName, sheetReads, sheetSubmits } from '@/common/api'
import { p } from '@/common/p'
import { addOnce } from '@/common/saving'
import { readCell, readWitnessCell, type CellPhoto } from './cell'
import { followLeaving, followTyping, followWitness } from './cellLinks'
import type { FormAddress, FormKind, SheetAnswer } from './workbook'

type Operations = Omit<FormAddress, 'info'>

function readWith({ original, apiPath }: Operations, params: object) {
  if (original) return sheetReads.v2AppAcceptanceOriginalRecordReadSheetData<SheetAnswer>(params)
  if (!apiPath) return sheetReads.v3AppAcceptanceDocumentGetExcelDataLat<SheetAnswer>(params)
  return callByName<SheetAnswer>(sheetReads, apiPath, params)
}

function submitWith({ original, apiPath, submitPath = '' }: Operations, params: object) {
  if (original) return sheetSubmits.v3AppAcceptanceDocumentStoreOriginalRecordExcelData(params)
  if (!apiPath) return sheetSubmits.v3AppAcceptanceDocumentStoreExcelData(params)
  return callByName(sheetSubmits, submitPath, params)
}

/** Without what only the phone knows of them, and not before they are up. */
const sent = (photos: CellPhoto[]) =>
  photos.flatMap(({ id, given, url, relative_url, xfileid }) => (id ? [given ?? { url, relative_url, xfileid }] : []))

export function constructionForm(operations: Operations): FormKind {
  const send = (params: object) => submitWith(operations, params)
  const add = addOnce(send)
  return {
    name: operations.original ? 'original' : '',
    read: (context, sheet_name = null) => readWith(operations, { ...context, sheet_name }),
    readCell,
    changesStored: ({ project_acceptance_data_id }) => Boolean(project_acceptance_data_id && !operations.original),
    followTyping,
    followLeaving,
    toSend: ({ allFile, fileList }) => ({ allFile: sent(allFile), fileList: sent(fileList) }),
    submit: (context, content, symbol_id) =>
      (context.project_acceptance_data_id ? send : add)({ ...context, content: p.deepEscapePUA(content), symbol_id }),
  }
}

/** Tells who has seen how samples were taken. */
export const witnessRecord: FormKind = {
  name: 'witness',
  read: (context, sheet_name) => sheetReads.v3AppAcceptanceDocumentWitnessRecordExcelData<SheetAnswer>({ ...context, sheet_name }),
  readCell: readWitnessCell,
  followLeaving: followWitness,
  toSend({ fileList }) {
    const photos = sent(fileList)
    return photos.length ? { fileList: photos } : {}
  },
  submit: (context, content) => sheetSubmits.v3AppAcceptanceDocumentStoreWitnessRecordExcelData({ ...context, content }),
}
