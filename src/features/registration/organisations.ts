import { listOf, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { mapOptionList, mapOptionTree, type Option, type TreeOption } from '@/components/form/FormRuleHelpers'
import type { BindType } from './RegistrationOrgTypes'

/** Where somebody may register, from the organisation down to the position. */
export interface Organisation extends Option {
  company_type?: Numeric
}

/** A place in a company, or in one of its projects. */
export interface Place {
  company: number
  project?: number | ''
}

export const listOrganisations = async (type: BindType) =>
  mapOptionList(listOf(await api.groupIndex<Organisation[]>({ type })), ['company_type'])

export const listProjects = async (id: number) => mapOptionList(listOf(await api.projectProject<Option[]>({ id })))

export const listDepartments = async ({ company, project }: Place) =>
  mapOptionTree(listOf(await (project
    ? api.projectStructure<TreeOption[]>({ id: project })
    : api.groupDepartment<TreeOption[]>({ id: company }))))

export const listPositions = async (id: number, project_id: number | '') =>
  mapOptionList(listOf(await (project_id ? api.projectPosition<Option[]>({ id, project_id }) : api.groupPosition<Option[]>({ id }))))

/** Organisations without departments all offer the same positions. */
export const listCommonPositions = async () => mapOptionList(listOf(await api.v2AppUserAsyncPosition<Option[]>()))

/** The companies under which another organisation may register. */
export const listCompanies = async () => listOf(await api.usergetcompany<{ ID: number; Name: string }[]>())
