import { recordOf, settingsOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { p } from '@/common/p'
import type { Answer } from '@/common/request'
import { listCompanyPeople, ownIdentity } from '@/features/organisation/people'

/** Somebody who signs labour contracts for the company. */
export interface CompanyLegal {
  id: number
  name: string
  position?: string
  mobile?: string
  /** Signs for every project that has nobody of its own. */
  is_default: boolean | 0 | 1
  projects?: AssignedProject[]
  project_ids?: Id[]
}

interface AssignedProject {
  project_id: Id
  project_name?: string
}

/** A project of the company, with whoever signs for it now. */
export interface LegalProjectRow extends AssignedProject {
  legal_name?: string
  /** "project" for somebody of its own; anybody else is the company's default. */
  legal_source?: string
}

export interface LegalOverview {
  legals: CompanyLegal[]
  projects: LegalProjectRow[]
}

type Lists = Partial<LegalOverview> | null

/** What an answer leaves out is still as it was. */
function listsOf(answer: Answer<Lists>): Partial<LegalOverview> {
  const { legals, projects } = settingsOf(answer)
  return { ...(Array.isArray(legals) && { legals }), ...(Array.isArray(projects) && { projects }) }
}

const tell = (text: string) => (reason: unknown): never => {
  p.t(text)
  throw reason
}

export async function readLegals(): Promise<LegalOverview> {
  const { legals, projects } = await api.companyLegalList<Lists>().then(recordOf).catch(tell('企业法人列表加载失败'))
  return { legals: legals ?? [], projects: projects ?? [] }
}

export const addLegal = (org_self_person_id: number) => api.companyLegalAdd<Lists>({ org_self_person_id }).then(listsOf)
export const makeDefault = ({ id }: CompanyLegal) => api.companyLegalSetDefault<Lists>({ id }).then(listsOf)
export const deleteLegal = ({ id }: CompanyLegal) => api.companyLegalDelete<Lists>({ id }).then(listsOf)
export const assignProjects = ({ id }: CompanyLegal, project_ids: readonly Id[]) =>
  api.companyLegalAssignProjects<Lists>({ id, project_ids }).then(listsOf)

export const projectName = ({ project_id, project_name }: AssignedProject) => project_name || `项目${project_id}`

export function signerText({ legal_name, legal_source }: LegalProjectRow) {
  if (!legal_name) return '未设置法人'
  return `${legal_source === 'project' ? '项目法人' : '公司默认法人'}：${legal_name}`
}

/** The company's people, from whom legal persons are picked. */
export async function listPeople() {
  if (!ownIdentity()) return tell('未获取到企业身份，请重新登录')(undefined)
  return listCompanyPeople().catch(tell('公司组织架构加载失败'))
}
