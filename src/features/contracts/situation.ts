import { listOf, settingsOf, type Id, type Named } from '@/common/answers'
import { api } from '@/common/api'

/** Building sites whose progress can be followed. */
export const listSites = async () =>
  listOf(await api.projectgetrepairproject<{ ID: Id; Name: string }[]>({ is_constructe_situate: 1 }))

export const listRegions = async (project_id: Id) =>
  (project_id ? listOf(await api.v3AppProjectAcceptancePartProvince<Named[]>({ project_id })) : [])

export async function listSitePlaces(project_id: Id, province_id: Id) {
  if (!project_id || !province_id) return []
  return settingsOf(await api.v2AppProjectTaskReportConstructSituate<{ nav: Named[] | null }>({ project_id, province_id })).nav ?? []
}

/** Where on a site. */
export interface Spot {
  project_id: Id
  province_id: Id
  building_id: Id
}

export interface ProgressRow {
  project_part_name: string
  addtime: string
  status_name: string
  floor_construction_id: Id
}

export interface NegotiationRow {
  memo: string
  username: string
  addtime: string
  excel_file: string
}

const about = (spot: Spot) => ({ ...spot, is_constructe_situate: 1 })
export const listProgress = async (spot: Spot) => listOf(await api.v2AppProjectTaskReportEmployPartTaskReport<ProgressRow[]>(about(spot)))
export const listNegotiations = async (spot: Spot) => listOf(await api.projectTaskReportNegotiateReport<NegotiationRow[]>(about(spot)))
