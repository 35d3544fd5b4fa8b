import { isSet, listOf, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { deleteOnce } from '@/common/saving'
import type { CategoryPath, PartCategoryNode } from '@/features/project/partCategories'
import type { CategorySettings } from '@/features/project/professionalCategory'
import type { Region } from './scope'

/** What can be filed of a project, and under which region. */
interface FilingSettings extends CategorySettings {
  /** 1: the user says which parts of the work are accepted; others only choose their processes. */
  is_manager?: Numeric
  data?: { name: string; value: Id }[] | null
  province?: Region[] | null
  /** What the buildings are called, and the key of their level. */
  field?: string
  ename?: string
  province_id?: Id | null
  acceptance_specification_id?: Id | null
}

/** A standard for the work. */
interface Specification {
  id: Id
  name: string
  cate?: PartCategoryNode[] | null
}

/** A part of the work, with the processes that it goes through in their order. */
export interface FilingRow {
  path: CategoryPath
  /** By its part a row is known again when others have changed it. */
  key?: string
  tags: Id[]
  project_acceptance_document_id?: Id
}

export interface FilingForm {
  region?: Id
  specification?: Id
  /** The values of the buildings. */
  buildings: Id[]
  rows: FilingRow[]
}

/** A filed building, which keeps its region and standard. */
interface StoredFiling {
  province_id: Id
  region: string
  acceptance_specification_id: Id
  acceptance_specification_name: string
  building_id: Id
  building_code: string
  part?: PartRow[] | null
}

interface PartRow {
  part_id?: Id
  part_name?: string
  part_two_id?: Id
  part_two_name?: string
  part_third_id?: Id
  part_third_name?: string
  part_tag_id?: Id[]
  project_acceptance_document_id?: Id
}

export const hasBegun = ({ buildings, rows }: FilingForm) =>
  buildings.length > 0 || rows.some(({ path, tags }) => path.length > 0 || tags.length > 0)

export const beginRow = (): FilingRow => ({ path: [], tags: [] })

export const onPath = (path: CategoryPath) => ({ path, key: path.map(({ id }) => id).join() })

const pathOf = (part: PartRow): CategoryPath =>
  ([[part.part_id, part.part_name], [part.part_two_id, part.part_two_name], [part.part_third_id, part.part_third_name]] as const)
    .flatMap(([id, label]) => (id ? [{ id, label: label ?? '' }] : []))

const toRow = (part: PartRow): FilingRow => ({
  ...onPath(pathOf(part)),
  tags: part.part_tag_id ?? [],
  project_acceptance_document_id: part.project_acceptance_document_id,
})

const toPart = ({ path: [first, second, third], tags, project_acceptance_document_id }: FilingRow) => ({
  part_name: first?.label ?? '',
  part_id: first?.id ?? '',
  part_two_name: second?.label ?? '',
  part_two_id: second?.id ?? '',
  part_third_name: third?.label ?? '',
  part_third_id: third?.id ?? '',
  part_tag_name: tags.length ? '查看流程' : '',
  part_tag_id: tags,
  project_acceptance_document_id,
})

export const readFilingSettings = async (project_id: Id) => recordOf(await api.v2AppProjectTypeArchive<FilingSettings>({ project_id }))

/** Begins with the project's own region and standard, or with what a building has. */
export async function beginFiling(
  { province, province_id, acceptance_specification_id }: FilingSettings, project_id: Id, building_id?: Id,
) {
  if (!building_id) {
    const region = province?.find(({ id }) => Number(id) === Number(province_id))
    const isKnown = region && acceptance_specification_id
    return {
      stored: undefined,
      form: {
        region: isKnown ? region.id : undefined,
        specification: isKnown ? acceptance_specification_id : undefined,
        buildings: [],
        rows: [beginRow()],
      } as FilingForm,
    }
  }
  const stored = recordOf(await api.v3AppProjectBuildingNumberMajorTypeInfo<StoredFiling>({ project_id, building_id }))
  return {
    stored,
    form: {
      region: stored.province_id,
      specification: stored.acceptance_specification_id,
      buildings: [stored.building_id],
      rows: (stored.part ?? []).map(toRow),
    } as FilingForm,
  }
}

/** For managers the standards of a region, for others the processes that they choose from. */
export const listSpecifications = async (cate_id: Id | undefined, province_id: Id) =>
  listOf(await api.v3AppAcceptanceDocumentGetCategory<Specification[]>({ cate_id, province_id }))

/** Files buildings under their region; sent again it changes nothing more. */
export const fileBuildings = (project_id: Id, { ename, province }: FilingSettings, form: FilingForm) =>
  api.v3AppProjectAddBuildingMajorTypeAndProvince({
    ename,
    project_id,
    province_id: form.region,
    region: province?.find(({ id }) => Number(id) === Number(form.region))?.name,
    numbers: form.buildings,
    part: form.rows.map(toPart),
    acceptance_specification_id: form.specification,
  })

export const changeFiling = (project_id: Id, building_id: Id, { specification, rows }: FilingForm) =>
  api.v3AppProjectUpdateBuildingMajorTypeAndProvince({
    building_id, project_id, acceptance_specification_id: specification, part: rows.map(toPart),
  })

export interface FiledBuilding {
  id: Id
  is_acceptance?: Numeric
  region?: string
  building_code: string
}

export const isFiled = ({ is_acceptance }: FiledBuilding) => isSet(is_acceptance)

const listBuildings = async (project_id: Id) => listOf(await api.v3AppProjectBuildingNumberMajorType<FiledBuilding[]>({ project_id }))
export const listFiled = async (query: { project_id: Id }) => ({ rows: await listBuildings(query.project_id) })

export const deleteFiling = (project_id: Id, { id: building_id, is_acceptance }: FiledBuilding) => deleteOnce(
  api.v3AppProjectDestroyBuildingMajorType({ project_id, building_id, is_acceptance }),
  async () => (await listBuildings(project_id)).some(row => row.id === building_id && isFiled(row)),
)

/** Chosen processes keep their order; another tap takes one out, and those behind it move up. */
export const turnProcess = (tags: readonly Id[], id: Id) => (tags.includes(id) ? tags.filter(other => other !== id) : [...tags, id])
