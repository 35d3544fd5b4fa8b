import { isSet, listOf, numbered, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import type { BuildingSource } from '@/features/project/buildings'
import { findParts, noParts, partsName, partsText, type PartSelection } from '@/features/project/parts'
import type { AcceptanceContext } from '@/features/sheets/workbook'
import type { Place } from './archivedBuildings'
import type { RememberedPart } from './scope'

/** What is accepted together: floors of a building, sections of a floor, or whole buildings. */
export interface AcceptedPart {
  /** As its documents name it. */
  name: string
  /** The names of what it lies in, from the building down. */
  parents: string[]
  /** Of what it consists. */
  text: string
  ids: number[]
  building_id?: Id
  /** The processes that it goes through, where they are known. */
  tags?: Id[]
}

export const partOf = (chosen: PartSelection): AcceptedPart => ({
  name: partsName(chosen),
  parents: chosen.parents.map(({ name }) => name),
  text: partsText(chosen.parts),
  ids: chosen.parts.map(({ id }) => id),
  building_id: (chosen.parents[0] ?? chosen.parts[chosen.parts.length - 1])?.id,
})

const idsIn = ({ position_id }: RememberedPart) =>
  String(position_id ?? '').split(',').filter(Boolean).map(Number).sort((one, other) => other - one)

export const rememberedPart = (name: string, remembered: RememberedPart): AcceptedPart => ({
  name,
  parents: remembered.part_cur_parent ?? [],
  text: remembered.part_body_name ?? '',
  ids: idsIn(remembered),
  building_id: remembered.building_id,
  tags: remembered.part_tag_id ?? [],
})

/** Finds an earlier part in the buildings as they are now. */
export async function findRemembered({ read, listFloors }: BuildingSource, remembered: RememberedPart): Promise<PartSelection> {
  const names = remembered.part_cur_parent ?? []
  const { buildings } = await read()
  if (!names.length) return findParts(buildings, 'name', names, idsIn(remembered))
  const building = buildings.find(({ name }) => name === names[0])
  return building ? findParts([{ ...building, children: await listFloors(building) }], 'name', names, idsIn(remembered)) : noParts
}

export interface HistoryRow extends RememberedPart {
  id: number
  name: string
  /** As it is called where its processes are asked for. */
  part_name?: string
}

/** Which parts have documents already. */
export async function readHistory(place: Place) {
  const answer = recordOf(await api.v3AppProjectAcceptanceDataHistory<{ inspection_part?: HistoryRow[]; acceptance_ids?: Id[] }>(place))
  return { rows: numbered(answer.inspection_part), accepted: (answer.acceptance_ids ?? []).map(Number) }
}

/** A document that a part needs, or a folder of them. */
export interface DocumentNode {
  id: Id
  name: string
  is_folder?: Numeric
  /** 1: it is filled in for this part. */
  is_status?: Numeric
  app_target_url?: string
  children?: DocumentNode[] | null
}

export interface DocumentGroup {
  id: Id
  name: string
  part?: DocumentNode[] | null
}

/** A step of the work with the buildings where it is done. */
export interface SubItem {
  name: string
  part_tag_id?: Id[]
  building_id?: Id[]
}

export interface SubItemGroup {
  name: string
  part_tag_id?: Id[]
  part?: SubItem[] | null
}

const isSameTags = (some: readonly Id[] = [], others: readonly Id[] = []) => some.join() === others.join()

interface PartAnswer<Default> {
  part?: SubItemGroup[] | null
  is_multi?: Numeric
  default_part?: Default[] | null
}

/** What is done in a region, and which of it comes first. */
export async function readSubItems(place: Place) {
  const answer = recordOf(await api.v3AppProjectAcceptancePart<PartAnswer<{ id: Id }>>({ ...place, inspection_part: [] }))
  return { groups: answer.part ?? [], first: Number(answer.is_multi) ? (answer.default_part ?? []).map(({ id }) => id) : [] }
}

/** Several may go through the same. Without a name the first one of the last group is meant. */
export function findSubItem(groups: readonly SubItemGroup[], tags: readonly Id[], name?: string) {
  if (!tags.length) return undefined
  const alike = groups.map(({ part }) => (part ?? []).filter(({ part_tag_id }) => isSameTags(part_tag_id, tags)))
  return alike.flat().find(item => item.name === name) ?? alike.flatMap(([first]) => first ?? []).pop()
}

export const listDocuments = async ({ project_id }: Place, part_tag_id: readonly Id[], inspection_part_name: string) =>
  listOf(await api.v3AppProjectAcceptancePartDocument<DocumentGroup[]>({ project_id, part_tag_id, inspection_part_name }))

/** What a part goes through, and the documents of the process that was chosen for it; the first unless another is. */
export async function readProcesses(place: Place, { name, parents, ids, building_id, tags }: AcceptedPart) {
  const { part, is_multi, default_part } = recordOf(await api.v3AppProjectAcceptancePart<PartAnswer<DocumentGroup>>({
    project_id: place.project_id,
    building_id,
    inspection_part_name: name,
    inspection_part_id: ids,
    province_id: place.province_id,
  }))
  const groups = part ?? []
  if (!isSet(is_multi)) return { processes: [], tags: groups[0]?.part_tag_id ?? [], documents: default_part ?? [] }
  const process = tags ? groups.find(({ part_tag_id }) => isSameTags(part_tag_id, tags)) : groups[0]
  // Sections keep the documents of a process that isn't offered any more.
  const chosen = process ? process.part_tag_id ?? [] : parents.length > 1 ? tags : undefined
  return { processes: groups, tags: chosen ?? [], documents: chosen ? await listDocuments(place, chosen, name) : [], isGone: !chosen }
}

/** What the documents of a part are told of it. */
export const contextOf = (
  { project_id, province_id }: Place, part: AcceptedPart | undefined, part_tag_id: Id[] = [],
): AcceptanceContext => ({
  project_id,
  province_id,
  inspection_part_name: part?.name ?? '',
  inspection_part_id: part?.ids.join() ?? '',
  part_tag_id,
})

export interface SupportTable {
  name: string
  route_url?: string
}

interface SupportTableGroup {
  acceptance_category_name: string
  support_table?: SupportTable[] | null
}

/** Forms that belong to these processes without being asked for. */
export const listSupportTables = async (part_tag_id: readonly Id[]) =>
  listOf(await api.acceptanceCategorySupportTableContent<SupportTableGroup[]>({ part_tag_id }))
