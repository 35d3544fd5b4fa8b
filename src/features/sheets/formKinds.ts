import { addOnce } from '@/common/addOnce'
import { listOf, type Id } from '@/common/answers'
import { api, callByName, sheetReads, sheetSubmits } from '@/common/api'
import { p } from '@/common/p'
import { storedUser } from '@/features/account/userRecord'
import { askModal } from '@/kit/feedback'
import { isSameText, readCell, readWitnessCell, type CellPhoto } from './cell'
import { followLeaving, followTyping, followWitness } from './cellLinks'
import { isFilledIn, listRecords, openPreview, type FormRecord } from './records'
import {
  isStored, readSheet, startsOf, type AcceptanceContext, type Filled, type FormAddress, type FormKind, type SheetAnswer,
} from './workbook'

type Operations = Omit<FormAddress, 'info'>

function readWith({ original, apiPath }: Operations, params: object) {
  if (original) return sheetReads.v2AppAcceptanceOriginalRecordReadSheetData<SheetAnswer>(params)
  if (!apiPath) return sheetReads.v3AppAcceptanceDocumentGetExcelDataLat<SheetAnswer>(params)
  return callByName<SheetAnswer>(sheetReads, apiPath, params)
}

/** A filled form with all that belongs to it. */
interface Sent {
  operations: Operations
  context: AcceptanceContext
  filled: Filled
}

function submit({ operations: { original, apiPath, submitPath = '' }, context, filled: { content, symbol_id } }: Sent) {
  const params = { ...context, content: p.deepEscapePUA(content), symbol_id }
  if (original) return sheetSubmits.v3AppAcceptanceDocumentStoreOriginalRecordExcelData(params)
  if (!apiPath) return sheetSubmits.v3AppAcceptanceDocumentStoreExcelData(params)
  return callByName(sheetSubmits, submitPath, params)
}

/** Without what only the phone knows of them, and not before they are up. */
const sentPhotos = (photos: CellPhoto[]) =>
  photos.flatMap(({ id, given, url, relative_url, xfileid }) => (id ? [given ?? { url, relative_url, xfileid }] : []))

async function gather(operations: Operations, context: AcceptanceContext, collect: () => Promise<Filled>): Promise<Sent> {
  const filled = await collect()
  return { operations, context: { ...context }, filled }
}

/** Others fill in the same document for the same part: their record says something else. */
async function isSameForm({ id }: FormRecord, { operations, context, filled: { content } }: Sent) {
  const { cells, tabs } = await readSheet(constructionForm(operations), { ...context, project_acceptance_data_id: id })
  const values = content[tabs[0]?.pinyin ?? ''] ?? {}
  return Object.entries(startsOf(cells)).every(([position, stored]) =>
    typeof stored === 'object' || isSameText(stored, values[position]))
}

/** A form that begins with an empty sheet name is the first of its part, unless a colleague was quicker. */
async function submitFirst(sent: Sent) {
  const { context } = sent
  const question = { text: '在您填写期间，其他人已提交了这份资料', confirmText: '仍然提交' }
  if (context.sheet_name === '' && await isFilledIn(context) && !await askModal(question)) throw new Error('It is accepted already')
  return submit(sent)
}

const addForm = addOnce('施工资料', {
  toSend: gather,
  send: submitFirst,
  list: ({ context }, page) => listRecords({ ...context, ...page }),
  asSent: async (row, sent) => (await isSameForm(row, sent) ? {} : undefined),
  showsEnough: true,
  change: ({ id }, sent) => submit({ ...sent, context: { ...sent.context, project_acceptance_data_id: id } }),
})

interface NegotiationRow { id: Id; username: string; excel_file?: string }

/** It belongs to one part of a building, whose list names its author. */
const addNegotiation = addOnce('洽商记录', {
  toSend: gather,
  send: submit,
  async list({ context: { project_id, province_id, building_id, inspection_part_id: id } }) {
    const about = { project_id, province_id, building_id, id, type: 'negotiateLog' }
    return listOf(await api.projectAcceptanceDataProcessRecord<NegotiationRow[]>(about))
  },
  counts: ({ username }) => username === storedUser()?.Name,
  showsEnough: true,
  open: ({ excel_file }) => openPreview(excel_file),
})

const addSupportTable = addOnce('配套用表', { toSend: gather, send: submit, about: ({ context }) => context.support_name })

function addBy({ acceptance_document_id, building_id }: AcceptanceContext) {
  if (acceptance_document_id) return addForm
  return building_id ? addNegotiation : addSupportTable
}

export function constructionForm(operations: Operations): FormKind {
  return {
    name: operations.original ? 'original' : '',
    read: (context, sheet_name = null) => readWith(operations, { ...context, sheet_name }),
    readCell,
    followTyping,
    followLeaving,
    toSend: ({ allFile, fileList }) => ({ allFile: sentPhotos(allFile), fileList: sentPhotos(fileList) }),
    makes: addBy,
    submit: async (context, collect) =>
      (isStored(context) ? submit(await gather(operations, context, collect)) : addBy(context)(operations, context, collect)),
  }
}

/** Tells who has seen how samples were taken. */
export const witnessRecord: FormKind = {
  name: 'witness',
  read: (context, sheet_name) => sheetReads.v3AppAcceptanceDocumentWitnessRecordExcelData<SheetAnswer>({ ...context, sheet_name }),
  readCell: readWitnessCell,
  followLeaving: followWitness,
  toSend({ fileList }) {
    const photos = sentPhotos(fileList)
    return photos.length ? { fileList: photos } : {}
  },
  async submit(context, collect) {
    const { content } = await collect()
    return sheetSubmits.v3AppAcceptanceDocumentStoreWitnessRecordExcelData({ ...context, content })
  },
}
