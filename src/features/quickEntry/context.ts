import { givenNumber, recordOf, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { storage } from '@/kit/storage'
import { storedUser } from '@/features/account/userRecord'
import { readList, textOf } from '@/features/siteEntry/siteCode'
import type { LabourWorkType } from './workTypes'

/** On what terms a project takes workers on. */
export interface EmploymentTemplate {
  id: number
  name: string
  contract_template_id: number
  wage_editable?: number
  wage_config: LabourWorkType[]
  /** Above 0 when it was made from a template that every company may use. */
  source_generic_id?: number
}

/** The user's own place in a project. */
export interface QuickEntryLeader {
  name?: string
  position?: string
  mobile?: string
  person_id?: number
  org_sys_pos_id?: number
  org_project_node_id?: number
  position_role?: string
  position_options?: string[]
  can_generate?: Numeric
  hint?: string
}

/** Where workers can be taken on; project 0 is the company itself. */
export interface QuickEntryProject {
  project_id: number
  project_name: string
  id?: number
  leader?: QuickEntryLeader | null
  specialties: EmploymentTemplate[]
}

export async function readContext(companyId: number) {
  interface Answer { company_id?: number; list?: (Omit<QuickEntryProject, 'specialties'> & Partial<QuickEntryProject>)[] | null }
  const { company_id, list } = recordOf(await api.quickEntryContext<Answer>(ofCompany(companyId)))
  const readTemplate = (template: EmploymentTemplate) =>
    ({ ...template, id: Number(template.id), wage_config: readList(template.wage_config) })
  const projects = (list ?? []).map((project): QuickEntryProject => ({
    ...project,
    project_id: Number(project.project_id),
    specialties: (project.specialties ?? []).map(readTemplate),
  }))
  return { companyId: Number(company_id) || companyId, projects }
}

/** Only a known company is named. */
export const ofCompany = (company_id: number) => (company_id > 0 ? { company_id } : {})

export const mayGenerate = (leader?: QuickEntryLeader | null) => !leader || givenNumber(leader.can_generate) !== 0

export const mayManageTemplates = (leader?: QuickEntryLeader | null) => !['班长', '组长', '工人'].includes(leader?.position_role ?? '')

/** What the form held when it was last filled in on this phone. */
export interface QuickEntryLastForm {
  projectId: number
  specialtyId: number
  positionName: string
  customPosition: string
  wage: string
  wageEditable: boolean
}

const keyOf = (companyId: number) => `quick_entry_last_form_${companyId}_${storedUser()?.org_identities_id ?? 0}`
export const keepLastForm = (companyId: number, form: QuickEntryLastForm) => storage.set(keyOf(companyId), form)

/** Phones also hold forms that older versions kept, with ids as texts. */
export function readLastForm(companyId: number): QuickEntryLastForm {
  const form = storage.get<Partial<QuickEntryLastForm>>(keyOf(companyId)) ?? {}
  return {
    projectId: Number(form.projectId),
    specialtyId: Number(form.specialtyId),
    positionName: textOf(form.positionName),
    customPosition: textOf(form.customPosition),
    wage: textOf(form.wage),
    wageEditable: form.wageEditable !== false,
  }
}
