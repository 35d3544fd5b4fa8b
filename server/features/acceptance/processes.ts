import type { Feature } from '../../feature'
import type { State } from '../../state'
import { NEGOTIATION } from '../sheets/records'
import { rebarInspection } from '../sheets/rebarInspection'

declare module '../../state' {
  interface State { processDocuments: ProcessDocument[] }
}

/** A form that has to be filled in before a process is done. */
interface ProcessDocument {
  /** Of the form. */
  id: number
  processId: number
  /** Where a process needs several of a kind. */
  folder?: string
}

/** What is done to a building, by its sub-division and sub-item; each step has documents of its own. */
export const subItems = [
  { id: 721, bodyId: 52, division: '基坑支护', name: '灌注桩排桩围护墙', processes: [{ id: 731, name: '成孔' }, { id: 732, name: '钢筋笼' }] },
  { id: 724, bodyId: 51, division: '混凝土结构', name: '模板', processes: [{ id: 733, name: '模板安装' }] },
  { id: 725, bodyId: 51, division: '混凝土结构', name: '钢筋', processes: [{ id: 734, name: '钢筋加工' }, { id: 735, name: '钢筋安装' }] },
  { id: 726, bodyId: 51, division: '混凝土结构', name: '混凝土', processes: [{ id: 736, name: '混凝土浇筑' }] },
]

const forms: [name: string, processId: number, folder?: string][] = [
  ['钻孔灌注桩成孔检验批质量验收记录', 731],
  ['钢筋笼检验批质量验收记录', 732],
  ['模板安装检验批质量验收记录', 733],
  ['钢筋加工检验批质量验收记录', 734],
  ['钢筋安装检验批质量验收记录', 735],
  ['钢筋隐蔽工程验收记录', 735],
  ['梁钢筋安装检验批质量验收记录', 735, '检验批'],
  ['板钢筋安装检验批质量验收记录', 735, '检验批'],
  ['混凝土浇筑申请书', 736],
]

export const processDocuments: Feature = {
  tables: ['processDocuments'],

  seed(state) {
    for (const [name, processId, folder] of forms) {
      const { id } = state.formDocuments.find(form => form.name === name) ??
        state.add(state.formDocuments, { name, notes: '', sheets: rebarInspection.slice(0, 1) })
      state.processDocuments.push({ id, processId, folder })
    }
  },
}

const FORM = '/pages/formTemplates/customForms'

/** The documents that these processes need for a part, each with whether it has been filled in. */
export function documentsFor(state: State, processIds: readonly number[], projectId: number, partName: string) {
  const processes = subItems.flatMap(({ processes }) => processes).filter(({ id }) => processIds.includes(id))
  const describe = ({ id }: ProcessDocument) => ({
    id,
    name: state.formDocuments.find(form => form.id === id)!.name,
    is_folder: 0,
    is_status: state.formRecords.some(record =>
      record.documentId === id && record.projectId === projectId && record.partName === partName) ? 1 : 0,
    app_target_url: FORM,
  })
  return processes.map(({ id, name }) => {
    const own = state.processDocuments.filter(({ processId }) => processId === id)
    const folders = [...new Set(own.flatMap(({ folder }) => folder ?? []))]
    return {
      id,
      name,
      part: [
        ...own.filter(({ folder }) => !folder).map(describe),
        ...folders.map((name, index) => ({
          id: id * 10 + index, name, is_folder: 1, children: own.filter(({ folder }) => folder === name).map(describe),
        })),
      ],
    }
  })
}

const operations = 'apiPath=acceptanceDocumentSupportLibraryExcelDataLat&submitPath=acceptanceDocumentStoreSupportLibraryExcelData'

/** Forms that belong to a part without being asked for. */
export const supportTables = [
  { acceptance_category_name: '施工管理', support_table: [{ name: NEGOTIATION, route_url: `${FORM}?${operations}` }] },
]
