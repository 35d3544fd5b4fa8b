import { listOf, numbered, settingsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import type { Place } from './archivedBuildings'

/** A project whose buildings can be accepted once they are archived. */
export interface OpenProject {
  ID: number
  Name: string
  is_accept?: Numeric
}

export interface Region {
  id: number
  name: string
}

/** A part that was accepted before, as lists and memory bring it. */
export interface RememberedPart {
  building_id?: Id
  /** The names of what it lies in, from the building down. */
  part_cur_parent?: string[] | null
  /** The ids of what it consists of, separated by commas. */
  position_id?: Id | null
  part_body_name?: string | null
  part_tag_id?: Id[] | null
}

/** Where the user has worked last. */
export interface LastAcceptancePart extends RememberedPart {
  proid?: Id
  province_id?: Id
  region?: string
  inspection_part_name?: string
  /** Whose progress was reported. */
  process_info?: { proid?: Id; province_id?: Id; building_id?: Id; part_cur_parent?: string[] } | null
}

export const listOpenProjects = async () =>
  listOf(await api.v2AppProjectGetRepairProject<OpenProject[]>()).map(project => ({ ...project, ID: Number(project.ID) }))

export const listRegions = async (project_id: number) =>
  numbered(listOf(await api.v3AppProjectAcceptancePartProvince<Region[]>({ project_id })))

export const readLastPart = async (project_id?: Id) =>
  settingsOf(await api.v2AppOperateHistoryRecordPervProjectAcceptancePart<LastAcceptancePart>({ project_id }))

export const placeOf = (project?: OpenProject, region?: Region): Place | undefined =>
  project && region && { project_id: project.ID, province_id: region.id }
