import { isSet, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import type { BuildingNode, BuildingSource } from '@/features/project/buildings'
import type { Place } from './archivedBuildings'
import type { LastAcceptancePart } from './scope'

/** A building, or one of its floors where those have sections, by their ids; memory knows a floor by its name. */
export interface ProgressWish {
  building: number
  floor?: Id
}

export interface Progress {
  building: BuildingNode
  floor?: BuildingNode
  /** The floors of the building, or the sections of the floor. */
  rows: BuildingNode[]
  /** By `performance.now()`. */
  askedAt: number
}

/** How far a building is. Without a wish, or when that has been deleted, nothing or the first one. */
export async function readProgress(
  { read, listFloors }: BuildingSource, wish?: ProgressWish, hasDefault?: boolean,
): Promise<Progress | null> {
  if (!wish && !hasDefault) return null
  const askedAt = performance.now()
  const { buildings, levels } = await read()
  const building = buildings.find(({ id }) => id === wish?.building) ?? (hasDefault ? buildings[0] : undefined)
  if (!building) return null
  const floors = await listFloors(building)
  if (levels.length < 3) return { building, rows: floors, askedAt }
  const floor = floors.find(({ id, name }) => id === wish?.floor || name === wish?.floor) ?? floors[0]
  return floor ? { building, floor, rows: floor.children ?? [], askedAt } : null
}

/** What a row is called wherever it is named, as in `1号楼/2层/1施工段`. */
export const rowName = ({ building, floor }: Progress, { name }: BuildingNode) =>
  [building.name, floor?.name, name].filter(Boolean).join('/')

export const isFinished = ({ is_finish }: BuildingNode) => isSet(is_finish)

export const reportProgress = (place: Place, progress: Progress, row: BuildingNode, finished: boolean) =>
  api.v2AppProjectTaskReportEmployUpReport({
    project_id: place.project_id,
    building_id: progress.building.id,
    province_id: place.province_id,
    floor_construction_id: row.id,
    status: finished ? 1 : 0,
    project_part_name: rowName(progress, row),
  })

export const NEGOTIATION = {
  support_name: '工程变更洽商记录',
  apiPath: 'acceptanceDocumentSupportLibraryExcelDataLat',
  submitPath: 'acceptanceDocumentStoreSupportLibraryExcelData',
}

/** What the lists of a row's journals and negotiations are told. */
export interface PartAddress {
  project_id: Id
  building_id: Id
  province_id: Id
  id: Id
  project_name: string
  /** Absent where the part is only looked at. */
  project_part_name?: string
  readonly?: Numeric
}

/** The part whose progress the user has reported last, if that was in this place. */
export function lastProgress({ process_info: last }: LastAcceptancePart, { project_id, province_id }: Place): ProgressWish | undefined {
  if (!last?.building_id || Number(last.proid) !== project_id || Number(last.province_id) !== province_id) return undefined
  return { building: Number(last.building_id), floor: last.part_cur_parent?.[1] }
}
