/*
 * Gets employment templates into a project, either by applying a generic one with a client's
 * details or by copying one from another project, and keeps the list of those clients. Ids from
 * the server are turned into numbers as they are read, because the later lookups compare them
 * strictly. Adding and deleting go through addOnce and deleteOnce, which are handed a way to read
 * the list again. Both ways of getting a template end in templateOf, so callers receive the same
 * shape, or no template when the server names none.
 */
import { addOnce } from '@/common/addOnce'
import { isSet, listOf, settingsOf, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { deleteOnce } from '@/common/saving'
import { storedUser } from '@/features/account/userRecord'
import { readList, textOf } from '@/features/siteEntry/siteCode'
import { ofCompany, readContext, type EmploymentTemplate, type QuickEntryProject } from './context'
import { readWorkType, type LabourWorkType } from './workTypes'

/** A template that the platform offers to every company. */
export interface GenericTemplate {
  id: number
  name: string
  has_contract?: Numeric
  /** What its contract names of the client. */
  party_a_fields?: string[] | null
}

/** The company that a contract names as its first party. */
export interface ClientProfile {
  id: number
  company_name: string
  legal_person: string
  registered_address: string
  contact_address: string
  phone: string
}

/**
 * The order counts: missingOf names the first of these that is empty. saveClient sends exactly
 * these fields, so a field added to ClientProfile alone would not be saved.
 */
export const clientFields = [
  { name: 'company_name', label: '公司名称', hint: '请输入甲方公司名称', max: 200 },
  { name: 'legal_person', label: '法人或负责人', hint: '请输入法人或负责人', max: 100 },
  { name: 'registered_address', label: '注册地址', hint: '请输入注册地址', max: 300 },
  { name: 'contact_address', label: '通讯地址', hint: '请输入通讯地址', max: 300 },
  { name: 'phone', label: '联系电话', hint: '请输入联系电话', max: 30 },
] as const

const hasContract = ({ has_contract }: GenericTemplate) => isSet(has_contract)

/**
 * Generics without a contract stay in the list but are disabled; genericDesc tells the user why.
 */
export const listGenerics = async () => listOf(await api.laborSpecialtyGenericList<GenericTemplate[]>())
  .map(generic => ({ ...generic, id: Number(generic.id), disabled: !hasContract(generic) }))

export function genericDesc(generic: GenericTemplate) {
  if (!hasContract(generic)) return '尚未上传劳务合同，暂不可用'
  // A field that has no label here is shown under its raw name rather than dropped.
  const names = (generic.party_a_fields ?? []).map(field => clientFields.find(({ name }) => name === field)?.label ?? field)
  return names.length ? `合同甲方字段：${names.join('、')}` : '合同未使用甲方占位符（甲方内容按合同原文保留）'
}

/**
 * Empty parts are filtered out before joining, so no separator is left over; with none of the
 * three filled in, the fallback text appears.
 */
export const infoDesc = ({ legal_person, phone, contact_address }: ClientProfile) =>
  [legal_person && `法人/负责人：${legal_person}`, phone, contact_address].filter(Boolean).join(' · ') || '未填写联系方式'

export const listClients = async (companyId: number) =>
  listOf(await api.laborCompanyInfoList<ClientProfile[]>(ofCompany(companyId))).map(client => ({ ...client, id: Number(client.id) }))

type ClientTexts = Omit<ClientProfile, 'id'>

const changeClient = (companyId: number, client: ClientTexts & { id: number }) =>
  api.laborCompanyInfoEdit<{ id?: number } | null>({ ...client, ...ofCompany(companyId) })
/**
 * Saved profiles are matched by company name alone. When one is to be changed instead of added, it
 * keeps its own id and takes the new texts.
 */
const addClient = addOnce('甲方资料', {
  toSend: (companyId: number, texts: ClientTexts) => ({ companyId, texts }),
  send: ({ companyId, texts }) => api.laborCompanyInfoAdd<{ id?: number } | null>({ ...texts, ...ofCompany(companyId) }),
  // The inner `texts` holds the saved profile without its id and hides the outer one, whose
  // company name was compared just before. `data` has the same shape as the answer to an add, so
  // the id is read alike from both.
  list: async ({ companyId, texts }) => (await listClients(companyId))
    .filter(({ company_name }) => company_name === texts.company_name).map(({ id, ...texts }) => ({ id, texts, data: { id } })),
  said: '',
  isUnique: true,
  change: ({ id }, { companyId, texts }) => changeClient(companyId, { ...texts, id }),
})

/** Gives the number of the saved profile, where the server tells it. */
export async function saveClient(companyId: number, { id, ...profile }: ClientProfile) {
  // Picks out the known fields and makes each a text, so that anything else that came with the
  // profile isn't sent back.
  const texts = Object.fromEntries(clientFields.map(({ name }) => [name, textOf(profile[name])])) as unknown as ClientTexts
  // Id 0 stands for a profile that isn't saved yet; any other id changes the existing one.
  const answer = await (id ? changeClient(companyId, { ...texts, id }) : addClient(companyId, texts))
  // An answer without an id leaves the one that was passed in, which is still 0 for a new profile.
  return { message: answer.message || '保存成功', id: Number(answer.data?.id) || id }
}
/**
 * The second argument reads the list anew and tells whether the profile is still there.
 */
export const deleteClient = (companyId: number, id: number) => deleteOnce(
  api.laborCompanyInfoDel({ id, ...ofCompany(companyId) }),
  async () => (await listClients(companyId)).some(client => client.id === id),
)

/** The first thing that a contract couldn't say of the client. */
export const missingOf = (client: ClientProfile) => clientFields.find(({ name }) => !textOf(client[name]))?.label

/** Nothing when the server names no template: then none was made. */
function templateOf(data: Partial<EmploymentTemplate>, more: Partial<EmploymentTemplate>): EmploymentTemplate | undefined {
  // A missing id becomes NaN and is caught below together with 0.
  const id = Number(data.id)
  if (!id) return undefined
  const contract_template_id = Number(data.contract_template_id) || 0
  // `more` comes last, so what the caller passes replaces the defaults for the wage and the
  // trades.
  return { id, name: data.name ?? '', contract_template_id, wage_editable: 0, wage_config: [], ...more }
}

export async function applyGeneric(companyId: number, project: QuickEntryProject, generic: number, client: number) {
  type Applied = Partial<EmploymentTemplate> & { is_new?: Numeric }
  const answer = await api.laborSpecialtyApplyGeneric<Applied>({
    generic_id: generic, labor_company_info_id: client, project_id: project.project_id, ...ofCompany(companyId),
  })
  const data = settingsOf(answer)
  // The server may find that this generic was already applied with the same client; the existing
  // template is then returned and only the message differs. If no source is named, the requested
  // generic is taken, so the template still counts as made from one.
  return {
    template: templateOf(data, { source_generic_id: Number(data.source_generic_id) || generic }),
    message: isSet(data.is_new)
      ? answer.message || '套用成功，已生成公司私有模版'
      : '该通用模版已用此甲方资料套用过，已选中已有模版',
  }
}

/** A template of another project. */
interface CopyableTemplate {
  id: number
  name: string
  project_name?: string
  wage_config: LabourWorkType[]
}

export async function listCopyable(companyId: number, { project_id }: QuickEntryProject) {
  const answer = await api.laborSpecialtyCompanyProjectList<CopyableTemplate[]>({ project_id, ...ofCompany(companyId) })
  return listOf(answer)
    .map(template => ({ ...template, id: Number(template.id), wage_config: readList(template.wage_config) }))
    .filter(({ id }) => id > 0)
}

export function itemDesc({ project_name, wage_config }: CopyableTemplate) {
  const types = wage_config.map(type => readWorkType(type).name).filter(Boolean)
  // With no trades the length is 0, which the filter removes like an empty text.
  return [project_name && `所属项目：${project_name}`, types.length && `工种：${types.join('、')}`].filter(Boolean).join(' · ') || '暂无工种配置'
}

/**
 * Reads the whole context again instead of using the project at hand, whose templates may be out
 * of date. A project that is no longer there gives an empty list.
 */
const listTemplates = async (companyId: number, { project_id }: Pick<QuickEntryProject, 'project_id'>) =>
  (await readContext(companyId)).projects.find(project => project.project_id === project_id)?.specialties ?? []

const copy = addOnce('用工模版', {
  toSend: (companyId: number, { project_id }: QuickEntryProject, { id, name }: CopyableTemplate) => ({ companyId, project_id, id, name }),
  async send({ companyId, project_id, id: source_id }) {
    // The source's id goes out as `source_id`, while `project_id` is the project that receives the
    // copy.
    const answer = await api.laborSpecialtyApplyFromProject<Partial<EmploymentTemplate>>({ source_id, project_id, ...ofCompany(companyId) })
    return { message: answer.message, data: settingsOf(answer) }
  },
  // The space keeps the numbers apart: project 1 with source 23 would otherwise read the same as
  // project 12 with source 3.
  under: ({ project_id, id }) => `${project_id} ${id}`,
  // The copy is called like its source.
  list: async ({ companyId, project_id, name }) => (await listTemplates(companyId, { project_id }))
    .filter(template => template.name === name).map(data => ({ id: data.id, data })),
  said: '',
  showsEnough: true,
})

export async function copyTemplate(companyId: number, project: QuickEntryProject, source: CopyableTemplate) {
  const { message, data } = await copy(companyId, project, source)
  // Unlike an applied generic, a copy brings its own trades and wage setting. The source is set to
  // 0, so the copy isn't taken for a template made from a generic one.
  return {
    template: templateOf(data, { wage_editable: data.wage_editable ?? 0, wage_config: readList(data.wage_config), source_generic_id: 0 }),
    message: message || '已复制到当前项目',
  }
}

/** The company is the user's own, not that of the page. */
export const deleteTemplate = (companyId: number, project: QuickEntryProject, id: number) => deleteOnce(
  api.laborSpecialtyDel({ company_id: storedUser()?.groupid, id }),
  async () => (await listTemplates(companyId, project)).some(template => template.id === id),
)
