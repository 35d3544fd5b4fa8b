import { addOnce } from '@/common/addOnce'
import { listOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { deleteOnce } from '@/common/saving'
import { storage } from '@/kit/storage'
import { ofCompany, type EmploymentTemplate } from './context'

/** What a worker can be taken on for. Templates name it in different ways. */
export interface LabourWorkType {
  id?: Id
  name?: string
  label?: string
  work_type_id?: Id
  work_type_name?: string
}

/** 0 while the company's dictionary doesn't have it. */
export interface WorkType {
  id: number
  name: string
}

export const readWorkType = (type: LabourWorkType | string): WorkType => typeof type === 'object'
  ? { id: Number(type?.id || type?.work_type_id) || 0, name: String(type?.name || type?.label || type?.work_type_name || '').trim() }
  : { id: 0, name: String(type).trim() }

/** What the registration form reads stands in every entry, whatever the template calls it. */
export const complete = (types: readonly LabourWorkType[]) =>
  types.map(type => (typeof type === 'object' ? { ...type, ...readWorkType(type) } : readWorkType(type)))

const BUILT_IN = ['瓦工', '普工', '木工', '钢筋工']

/** What the picker offers: the dictionary, or before it has anything the usual trades, and what the template has besides. */
export function optionsOf(dictionary: readonly WorkType[], listed: readonly WorkType[]): WorkType[] {
  const known = dictionary.length ? dictionary : BUILT_IN.map(name => ({ id: 0, name }))
  const extras = listed.filter(({ id, name }) => id > 0 && !known.some(type => type.id === id || type.name === name))
  return [...known, ...extras]
}

/** The options that a list means, by number and else by name. */
export function resolveWorkTypes(list: readonly (LabourWorkType | string)[], options: readonly WorkType[]) {
  const found = list.map(readWorkType).filter(({ name }) => name).map(({ id, name }) =>
    options.find(option => id > 0 && option.id === id) ?? options.find(option => option.name === name))
  return [...new Set(found)].filter(type => type !== undefined)
}

/** What is saved and what a code carries: each name once, and only what the dictionary has. */
export const buildWorkTypesPayload = (chosen: readonly WorkType[]) => chosen
  .filter(({ id, name }, index) => id > 0 && chosen.findIndex(type => type.name === name) === index)
  .map(({ name, id }) => ({ name, id }))

const unique = (names: string[]) => [...new Set(names)].filter(Boolean)

export const isGeneric = (template?: EmploymentTemplate) => Number(template?.source_generic_id) > 0

/** The names under which a template's workers come. */
export const templateNames = (template: EmploymentTemplate | undefined, chosen: readonly WorkType[]) => unique(isGeneric(template)
  ? buildWorkTypesPayload(chosen).map(({ name }) => name)
  : (template?.wage_config ?? []).map(type => readWorkType(type).name))

export function previewWorkTypeNames(template: EmploymentTemplate | undefined, chosen: readonly WorkType[]) {
  const names = unique(chosen.map(({ name }) => name))
  return names.length ? names : templateNames(template, chosen)
}

/** The company's dictionary. */
export async function listWorkTypes(companyId: number) {
  const rows = listOf(await api.laborWorkTypeIndex<LabourWorkType[]>(ofCompany(companyId)))
  return rows.map(readWorkType).filter(({ name }) => name)
}
export const addWorkType = addOnce('工种', {
  toSend: (companyId: number, name: string) => ({ companyId, name }),
  send: ({ companyId, name }) => api.laborWorkTypeAdd<{ id?: number } | null>({ name, ...ofCompany(companyId) }),
  about: ({ name }) => name,
  list: async ({ companyId, name }) => (await listWorkTypes(companyId))
    .filter(type => type.name === name).map(data => ({ id: data.id, data })),
  said: '',
  isUnique: true,
})
export const renameWorkType = (companyId: number, { id }: WorkType, name: string) =>
  api.laborWorkTypeEdit({ id, name, ...ofCompany(companyId) })
export const deleteWorkType = (companyId: number, { id }: WorkType) => deleteOnce(
  api.laborWorkTypeDel({ id, ...ofCompany(companyId) }),
  async () => (await listWorkTypes(companyId)).some(type => type.id === id),
)

export const saveWorkTypes = (companyId: number, id: number, work_types: { name: string; id: number }[]) =>
  api.laborSpecialtySaveWorkTypes({ id, work_types, ...ofCompany(companyId) })

/** What was chosen for a template on this phone and couldn't be saved yet. */
export const choiceKey = (companyId: number, projectId: number, templateId: number) =>
  `qe_worktypes_${companyId}_${projectId}_${templateId}`
export const readChoice = (key: string) => storage.get<WorkType[]>(key) ?? []
export const keepChoice = (key: string, choice: WorkType[]) => storage.set(key, choice)
export const forgetChoice = (key: string) => storage.remove(key)
