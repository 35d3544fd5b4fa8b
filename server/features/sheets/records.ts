/*
 * Shows the forms of a project, takes what was filled in and keeps it with a printed spreadsheet.
 * A form document holds the empty sheets, a form record the values for one part of a project.
 * Opening goes through show, which lays stored values over the cells. Saving goes through
 * filledIn, which merges the new values into the old, and then print, which draws the sheets and
 * keeps the file. An original record hangs on a form record, so the form itself must be stored
 * first.
 */
import { post, paged, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { sheetFile } from '../../sheet'
import { one, TIME, type State } from '../../state'
import { fileUrls, keepFile } from '../account/files'
import { mustAccept, seenProject } from '../project/projectFiles'
import { cell, title, withValues, type Sheet, type Values } from './cells'
import { rebarInspection, rebarSampling } from './rebarInspection'

declare module '../../state' {
  interface State {
    formDocuments: FormDocument[]
    formRecords: FormRecord[]
  }
}

/** A form of the building trade. */
interface FormDocument {
  id: number
  name: string
  notes: string
  sheets: Sheet[]
  /** What is written on site comes before the record itself. */
  original?: Sheet[]
  /** What somebody must have witnessed. */
  witnessed?: { name: string; sheets: Sheet[] }[]
}

/**
 * The outer key is the pinyin of a sheet, the inner one a cell's position such as C2, or its
 * input_name where it has one.
 */
type Content = Record<string, Values>

/** A form that was filled in for a part of a project. */
export interface FormRecord {
  id: number
  projectId: number
  regionId: number
  userId: number
  documentId: number
  partName: string
  partIds: string
  /** The construction processes that the part goes through. */
  processIds: number[]
  addedAt: string
  content: Content
  fileId: number
  /**
   * Absent until the original sheets are first stored. Its content is kept apart from that of the
   * record.
   */
  original?: { id: number; content: Content; fileId: number }
  /** By the place of what was witnessed. */
  witnessed: Record<number, { at: string; content: Content; fileId: number }>
}

/**
 * Stands as the form's title and as the name by which supportOf can find it.
 */
export const NEGOTIATION = '工程变更洽商记录'

export const formRecords: Feature = {
  tables: ['formDocuments', 'formRecords'],

  seed(state) {
    // The measurement sheet is used twice, within the form and as its original record. Values
    // entered in one place don't show up in the other.
    state.add(state.formDocuments, {
      name: '钢筋安装检验批质量验收记录',
      notes: '<h2>填写说明</h2><ol><li>先填写检验批容量，抽样数量自动计算。</li><li>照片应能看清钢筋间距。</li></ol>',
      sheets: rebarInspection,
      original: [rebarInspection[1]!],
      witnessed: [{ name: '钢筋原材见证取样', sheets: rebarSampling }],
    })
    state.add(state.formDocuments, {
      name: NEGOTIATION,
      notes: '',
      sheets: [{
        name: '洽商记录',
        pinyin: 'qiashang',
        columns: 6,
        cells: [title(NEGOTIATION, 6), cell('A2', 1, '洽商内容'), cell('B2', 5, { is_textarea: 1 }, { height: 300 })],
      }],
    })
  },

  operations: [
    post('v3/app/acceptanceDocument/getExcelDataLat', call => {
      const document = documentOf(call)
      // Without a record there is no content, and the sheet opens with its default values.
      return show(call, document, document.sheets, recordOf(call)?.content)
    }),
    post('v2/app/acceptanceOriginalRecord/readSheetData', call => {
      const document = documentOf(call)
      return show(call, document, originalOf(document), recordOf(call)?.original?.content)
    }),
    post('v3/app/acceptanceDocument/supportLibraryExcelDataLat', call => {
      const document = supportOf(call)
      // No content is passed, so a supporting form opens with its default values.
      return show(call, document, document.sheets)
    }),

    post('v3/app/acceptanceDocument/storeExcelData', call => store(call, documentOf(call))),
    post('v3/app/acceptanceDocument/storeSupportLibraryExcelData', call => store(call, supportOf(call))),
    post('v3/app/acceptanceDocument/storeOriginalRecordExcelData', async call => {
      mustAccept(call)
      const record = recordOf(call)
      if (!record) throw new Refusal('请先提交验收记录')
      const sheets = originalOf(documentOf(call))
      const content = filledIn(call, sheets, record.original?.content)
      // The id is drawn once and stays through later saves, while content and file are replaced.
      // The record changes only after printing has succeeded.
      record.original = { id: record.original?.id ?? call.state.newId(), content, fileId: await print(call.state, sheets, content) }
    }),

    post('v3/app/projectAcceptanceData/list', call => {
      const { state, params } = call
      const [project, document] = [seenProject(call), documentOf(call)]
      // Makes the order of the ids irrelevant: '7,12' and '12,7' both become '12,7'. Sorting as
      // text is enough, because both sides go through it. An empty text stays empty and finds
      // records without part ids.
      const sorted = (ids: string) => ids.split(',').sort().join()
      const part = sorted(params.text('inspection_part_id', ''))
      const records = state.formRecords.filter(record =>
        record.projectId === project.id && record.documentId === document.id && sorted(record.partIds) === part)
      // The newest come first. filter has made a new array, so reversing it leaves the state in
      // its order.
      return paged(records.reverse().map(({ id, partName, addedAt, fileId, original }) => ({
        id,
        name: partName,
        time: addedAt,
        excel_file: fileUrls(state, [fileId])[0],
        is_use_original_record: document.original ? 1 : 0,
        original_record: original ? { id: original.id, excel_file: fileUrls(state, [original.fileId])[0] } : { id: '', excel_file: '' },
        is_witness_record: document.witnessed ? 1 : 0,
      })), params)
    }),

    post('v2/app/acceptanceCategoryConstructionAcceptanceCriteria/acceptanceStandard', call => {
      // The result isn't used; the call stands here to check the document id.
      documentOf(call)
      return ['GB 50204-2015 混凝土结构工程施工质量验收规范', 'GB 50666-2011 混凝土结构工程施工规范'].map((name, index) => ({ id: index + 1, name }))
    }),
    post('v2/app/acceptanceCategoryInspectionBatchCapacity/content', call => {
      documentOf(call)
      // What the three kinds have in common; each spreads it and adds its own capacity and unit.
      const usual = { sample_type: 0, min_value: 5, max_value: 20, avg_spot_check: 10, batch: [], is_unset_use_default_setting: 0 }
      return [
        { ...usual, id: 1, name: '梁', unit: '件', max_capacity: 1000, capacity_desc: '<p>同一楼层的梁为一批，不超过1000件。</p>' },
        { ...usual, id: 2, name: '板', unit: '间', max_capacity: 0, capacity_desc: '' },
        { ...usual, id: 3, name: '楼梯', unit: '跑', max_capacity: 0, capacity_desc: '', is_not_calculate: 1 },
      ]
    }),
    post('v2/app/symbol', () => symbols),
  ],
}

/** Texts travel escaped: the web of old doesn't know these signs. */
const symbols = [['常用符号', '±≤≥≈∅°℃‰×÷√'], ['钢筋符号', '\uE001\uE002\uE003']].map(([name, signs], group) => ({
  name: encodeURIComponent(name!),
  children: [...signs!].map((sign, index) => ({
    id: group * 100 + index + 1,
    value: encodeURIComponent(`\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`),
  })),
}))

const documentOf = ({ state, params }: MemberCall) => one(state.formDocuments, params.number('acceptance_document_id'))

function supportOf({ state, params }: MemberCall) {
  // Supporting forms are asked for by name, not by id, so names should stay distinct: the first
  // match wins.
  const document = state.formDocuments.find(({ name }) => name === params.text('support_name'))
  if (!document) throw new Refusal('配套用表不存在')
  return document
}

function originalOf({ original }: FormDocument) {
  if (!original) throw new Refusal('该资料没有原始记录')
  return original
}

/** The record that is being changed; none where a new one is made. */
export function recordOf(call: MemberCall) {
  const { state, params } = call
  // Runs even when no record is named, so the project is checked for a new record too.
  const project = seenProject(call)
  if (!params.has('project_acceptance_data_id')) return undefined
  const record = one(state.formRecords, params.number('project_acceptance_data_id'))
  // An id alone isn't enough: a record of another project is answered as if it didn't exist.
  if (record.projectId !== project.id) throw new Refusal('记录不存在')
  return record
}

/**
 * A document with id 1 gets SG-1. show sends it along, and store refuses a form that comes back
 * with a different number.
 */
const numberOf = ({ id }: FormDocument) => `SG-${id}`

export function show(call: MemberCall, document: FormDocument, sheets: Sheet[], content: Content = {}) {
  seenProject(call)
  const wanted = call.params.text('sheet_name', '')
  // Without a name the first sheet opens; an unknown name is refused. Only this sheet's cells are
  // sent, but the answer names all sheets so that the app can ask for the others.
  const sheet = wanted ? sheets.find(({ name }) => name === wanted) : sheets[0]
  if (!sheet) throw new Refusal('表格不存在')
  return {
    excel_data: withValues(sheet.cells, content[sheet.pinyin]),
    column_total: sheet.columns,
    resource_number: numberOf(document),
    acceptance_document_description: document.notes,
    unit: ['件', '间', '跑', '处'],
    sheet_name: sheets.map(({ name, pinyin }) => ({ name, pinyin })),
    is_landscape_mode: 0,
  }
}

/** What came of each sheet. Cells that don't come, and sheets that nobody has opened, stay as they are. */
export function filledIn({ params }: MemberCall, sheets: Sheet[], before: Content = {}) {
  const sent = params.record<Content>('content')
  if (!sent) throw new Refusal('缺少参数 content')
  const unescaped = (text: string) => text.replace(/\\\\u([\dA-F]{4})/g, (_, code) => String.fromCharCode(parseInt(code, 16)))
  const content = JSON.parse(unescaped(JSON.stringify(sent))) as Content
  return Object.fromEntries(sheets.map(({ pinyin }) => {
    const values = content[pinyin]
    // A sheet must be named even if nothing in it changed. An empty object passes and keeps the
    // old values, a missing key is refused.
    if (!values) throw new Refusal(`缺少表格 ${pinyin}`)
    // New values win cell by cell: C2 'a' and I2 'b', followed by a sent I2 'c', leave C2 'a' and
    // I2 'c'. Keys of sheets that the form doesn't have are dropped.
    return [pinyin, { ...before[pinyin], ...values }]
  }))
}

async function store(call: MemberCall, document: FormDocument) {
  mustAccept(call)
  const { state, params } = call
  const project = seenProject(call)
  if (params.text('resource_number') !== numberOf(document)) throw new Refusal('资料编号有误')
  params.list('symbol_id')
  const record = recordOf(call)
  const content = filledIn(call, document.sheets, record?.content)
  // Printed from the merged content, so the file also shows cells that were not sent this time.
  const filled = { content, fileId: await print(state, document.sheets, content) }
  // A change replaces content and file only; the part, the user and the time of the first save
  // stay. void makes this branch return nothing, like the other one.
  if (record) return void Object.assign(record, filled)
  state.add(state.formRecords, {
    projectId: project.id,
    regionId: params.number('province_id', 0),
    userId: call.user.id,
    documentId: document.id,
    partName: params.text('inspection_part_name'),
    partIds: params.text('inspection_part_id', ''),
    processIds: params.numbers('part_tag_id', []),
    addedAt: state.now().format(TIME),
    witnessed: {},
    ...filled,
  })
}

/** The filled form as a spreadsheet, its sheets one below the other. */
export function draw(sheets: Sheet[], content: Content) {
  // Objects are tested first, since String would print them as [object Object]. A ticked box
  // becomes a sign and an unticked one stays blank; the &amp; in a default such as the project's
  // name becomes & again.
  const textOf = (value: unknown) =>
    typeof value === 'object' ? '[图片]' : typeof value === 'boolean' ? value ? '√' : '' : String(value).replace(/&amp;/g, '&')
  // Counts from 0 for A and reaches Z at 25, so a sheet can be at most 26 columns wide.
  const letter = (column: number) => String.fromCharCode(65 + column)
  const rows: string[][] = []
  const merged: string[] = []
  for (const { pinyin, columns, cells } of sheets) {
    // Where this sheet begins. The reinforcement record takes 12 rows, so A1 of the measurements
    // lands in row 13.
    const top = rows.length
    for (const { td_excel_pos: position, value, excel_pos_parameter, ...size } of cells) {
      // The row counts from 1 and the column from 0: C2 below 12 rows gives row 14 and column 2.
      // Positions must have a single letter.
      const [row, column] = [top + Number(position.slice(1)), position.charCodeAt(0) - 65]
      // Adds blank rows down to the cell's lower edge, so the heading at A6 with three rows makes
      // sure of row 8.
      while (rows.length < row + size.row_total - 1) rows.push(Array<string>(columns).fill(''))
      // Values are looked up by input_name first, then by position. Where nothing was stored the
      // cell's own text stands, which is empty for an input: its default_value isn't printed. ??
      // lets a stored false or 0 count as a value.
      rows[row - 1]![column] = textOf(content[pinyin]?.[excel_pos_parameter.input_name ?? position] ?? value)
      // C2 over four columns becomes C2:F2 in the first sheet and C14:F14 in one that starts below
      // 12 rows.
      merged.push(`${letter(column)}${row}:${letter(column + size.column_total - 1)}${row + size.row_total - 1}`)
    }
  }
  return sheetFile('施工资料', rows, merged)
}

/**
 * Hands back the id of the kept file, which is what records store as fileId; fileUrls turns it
 * into an address for the list.
 */
export async function print(state: State, sheets: Sheet[], content: Content) {
  const { bytes, type, name } = await draw(sheets, content)
  return keepFile(state, bytes, type, name).id
}
