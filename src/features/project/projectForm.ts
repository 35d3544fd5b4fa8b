import { addOnce } from '@/common/addOnce'
import { isSet, listOf, recordOf, settingsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import type { Answer } from '@/common/request'
import { busy } from '@/common/busy'
import { deleteOnce } from '@/common/saving'
import { ownOrganisation } from '@/features/organisation/structure'
import { askModal, showToast } from '@/kit/feedback'
import { openPage } from '@/kit/pages'
import type { BodyInput, BodyLevel } from './buildings'
import { listCategories, listNamed, type ProjectStatus } from './projects'
import { assignedUnits, type AssignedUnits, type StoredUnits } from './units'

/** A level of a project's buildings, which can be taken away from below. */
export interface ProjectLevel {
  name: string
  ename: string
  level: number
}

/** A project as the current form knows it. */
export interface ProjectRecord extends StoredUnits {
  ID: number
  Name: string
  InnCode?: string | null
  cate_id: number
  body_cate_id: number
  body_cate_name?: string
  ORange?: Numeric | null
  province_id?: number | null
  acceptance_specification_id?: number | null
  acceptance_category_id?: number[] | null
  own_company_id?: number | null
  Status: ProjectStatus
  StartTime?: string | null
  EndTime?: string | null
  navs?: ProjectLevel[] | null
  is_accept?: Numeric
}

/** A work within the contract: what was typed of it, and how the server reads it. */
export interface UnitProject {
  data: (BodyInput & { value: string })[]
  inputs: string[]
}

export interface ProjectForm {
  id: Id
  category_id: Id
  inncode: string
  title: string
  radius: Numeric
  province_id: Id
  acceptance_specification_id: Id
  own_company_id: Id
  acceptance_category_id: number[]
  body_category_id: Id
  nav: BodyLevel[]
  floor: UnitProject[]
  firms: AssignedUnits
  /** Only of a project that is there. */
  status?: number
  starttime: string
  endtime: string
}

const emptyForm: ProjectForm = {
  id: '',
  category_id: '',
  inncode: '',
  title: '',
  radius: '500',
  province_id: '',
  acceptance_specification_id: '',
  own_company_id: '',
  acceptance_category_id: [],
  body_category_id: '',
  nav: [],
  floor: [],
  firms: {},
  starttime: '',
  endtime: '',
}

interface FormStart {
  form: ProjectForm
  categories: { id: number; name: string }[]
  /** As the server has it; none for a new project. */
  record?: ProjectRecord
}

/** A new project, or one to change. */
export async function startForm(id?: string): Promise<FormStart> {
  const [categories, started] = await Promise.all([listCategories(), id ? readProject(id) : proposeNumber()])
  if (!categories.length) throw new Error('没有项目分类')
  return { categories, ...started, form: { ...emptyForm, category_id: categories[0]!.id, ...started.form } }
}

/** Without a proposal the user types a number of their own. */
async function proposeNumber() {
  const log = await api.v2AppOperateHistoryRecordPrevCreateProjectLog<{ next_inncode?: string }>().then(settingsOf, () => ({}))
  return { form: { inncode: String((log as { next_inncode?: string }).next_inncode ?? '') } }
}

async function readProject(id: string) {
  const record = recordOf(await api.v3AppProjectInfo<ProjectRecord>({ id }))
  const form: Partial<ProjectForm> = {
    id,
    category_id: record.cate_id,
    inncode: record.InnCode ?? '',
    title: record.Name,
    radius: record.ORange ?? '',
    province_id: Number(record.province_id) || '',
    acceptance_specification_id: Number(record.acceptance_specification_id) || '',
    own_company_id: Number(record.own_company_id) || '',
    acceptance_category_id: record.acceptance_category_id ?? [],
    body_category_id: record.body_cate_id,
    firms: assignedUnits(record),
    status: Number(record.Status),
    starttime: record.StartTime ?? '',
    endtime: record.EndTime ?? '',
  }
  return { form, record }
}

/** Into what the buildings of a new project are divided, and what describes one work. */
export async function readBody(id: Id) {
  interface Body { id: number; nav?: BodyLevel[]; items?: BodyInput[] }
  const body = recordOf(await api.v4AppProjectAjaxProjectCategory<Body>({ id }))
  return { id: body.id, nav: body.nav ?? [], items: body.items ?? [] }
}

const valuesOf = ({ data }: Pick<UnitProject, 'data'>) => Object.fromEntries(data.map(({ ename, value }) => [ename, value]))

/** The lines that describe a work. */
export const describeWork = async ({ nav, body_category_id, category_id: cate_id }: ProjectForm, data: UnitProject['data']) =>
  listOf(await api.v4AppProjectAjaxProjectBodyData<string[]>({ nav, body_category_id, cate_id, floor: [valuesOf({ data })] }))

/** Gives the project's id. */
interface SentProject {
  /** Another project has this number. */
  is_reset_code?: Numeric
  proid?: number
}
async function accepted(answering: Promise<Answer<SentProject>>) {
  const project = settingsOf(await answering)
  if (!isSet(project.is_reset_code)) return project
  showToast('项目编号已存在，请更换后重新提交')
  throw new Error('项目编号已存在')
}
const change = (sent: object) => accepted(api.v3AppProjectUpdate<SentProject>(sent))
export const addProject = addOnce('项目', {
  toSend: (sent: Pick<ProjectForm, 'title' | 'inncode'>) => sent,
  send: sent => accepted(api.v3AppProjectAddPost<SentProject>(sent)),
  list: async ({ title }) => (await listNamed(title)).map(({ id }): SentProject & { id: number } => ({ id, proid: id })),
  asSent: async ({ id }) => ({ inncode: String((await readProject(String(id))).form.inncode) }),
  isUnique: true,
  complete: ({ id }) => openOffice(id),
  // A change takes no buildings.
  async open({ id }) {
    await linkOffice(id)
    await openPage('/pages/project/add/addAndEdit', { id })
  },
})

export async function sendProject({ firms, radius, ...form }: ProjectForm) {
  const sent = { ...form, orange: radius, status: form.status ?? '', floor: form.floor.map(valuesOf), ...firms }
  const { proid } = await (form.id ? change(sent) : addProject(sent))
  return proid ?? form.id
}

const openOffice = (project_id: Id) =>
  api.orgProjectNodeArchitect({ project_id, identities_id: ownOrganisation().identities_id }, { isSilent: true })

/** Gives a new project its place in the organisation, which nothing else does. */
export const linkOffice = (project: Id): Promise<boolean> => busy(openOffice(project)).then(() => true, async () =>
  await askModal({ text: '项目创建成功，组织架构关联失败', confirmText: '重试' }) && linkOffice(project))

export const removeLevel = (project_id: Id, { ename, level }: ProjectLevel) => deleteOnce(
  api.v2AppProjectDestroyNav({ project_id, nav: ename, level }),
  async () => recordOf(await api.v3AppProjectInfo<ProjectRecord>({ id: project_id })).navs?.some(nav => nav.ename === ename) ?? false,
)
