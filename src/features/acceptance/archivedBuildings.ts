import { listOf, numbered, recordOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { growIn, type BodyLevel, type BuildingNode, type BuildingSource, type EditableSource } from '@/features/project/buildings'

/** A project, and the region where buildings of it are archived. */
export interface Place {
  project_id: number
  province_id: number
}

/** The buildings that are archived in a region: those with these ids, or all of them. */
export function archivedIn(place: Place, building_id?: readonly Id[]): EditableSource {
  const { project_id, province_id } = place
  return {
    openAdd: growIn({ ...place, majortype: 1 }),

    async read() {
      interface Tree { body?: BuildingNode[] | null; nav?: BodyLevel[] | null; body_cate_name?: string }
      const { body, nav, body_cate_name: name } = recordOf(await api.v3AppProjectBuildingMajorType<Tree>({ ...place, building_id }))
      return { buildings: numbered(body), levels: nav ?? [], name }
    },
    async listFloors({ id, value }) {
      type Floor = BuildingNode & { UnitNumber?: BuildingNode[] | null }
      const floors = listOf(await api.v3AppProjectAjaxBuildingMajorType<Floor[]>({ ...place, building_id: id, value }))
      return numbered(floors).map(({ UnitNumber, ...floor }) => ({ ...floor, children: numbered(UnitNumber) }))
    },
    rename: ({ level, id }, value) => api.v2AppProjectUpdateBuildingMajorType({ project_id, majortype: 1, value, level, id, province_id }),
    remove: ({ level, value, id }) => api.v2AppProjectDestroyBuildingMajorType({ project_id, majortype: 1, level, value, id }),
  }
}

/** The buildings on which somebody works, to look at alone. */
export function inProduction(place: Place): BuildingSource {
  const { listFloors } = archivedIn(place)
  return {
    read: async () => archivedIn(place, listOf(await api.projectProcessBuilding<Id[]>(place))).read(),
    listFloors,
  }
}
