import { addOnce } from '@/common/addOnce'
import { listIn, listOf, type Id, type Named } from '@/common/answers'
import { api } from '@/common/api'
import type { BuildingNode, EditableSource } from '@/features/project/buildings'
import { openPage } from '@/kit/pages'

/** A type of work under which older pages file buildings. */
export interface WorkType {
  id: Id
  name: string
  /** It came with the app. */
  isBuiltIn: boolean
}

export const listTypes = async () => listOf(await api.parjectType<{ ID: Id; MajorType: string; GroupID: Id }[]>())
  .map(({ ID: id, MajorType: name, GroupID }): WorkType => ({ id, name, isBuiltIn: Number(GroupID) === 0 }))
export const addWorkType = addOnce('项目类型', {
  toSend: (name: string) => ({ name }),
  send: api.workmajortypeadd,
  about: ({ name }) => name,
  list: listTypes,
  isUnique: true,
})
export const deleteWorkType = (id: Id) => api.workmajortypedel({ id })

export const listAllRegions = async () => listOf(await api.manageRegion<{ id: Id; xprovince_name: string }[]>())

export const listNumbers = async (proid: Id) => listOf(await api.getFloorData<{ BuildingNumber: Id }[]>({ proid }))

interface TypedForm { types: Id[]; region: string; numbers: Id[] }
export const fileUnderTypes = (proid: Id, { types, region, numbers }: TypedForm) =>
  api.addBuilding({ proid: Number(proid), majortype: types, numbers, region })

/** What the form is told that files a building (1), another floor (2) or more sections (3). */
export interface TypedAddress {
  type: 1 | 2 | 3
  Bid?: Id
  Uid?: Id
  proid: Id
  majortype: Id
  majorName: string
  region?: string
}

interface FiledSection { UnitNumber: number }
interface FiledFloor { LayerNumber: number; LayerCode: string; UnitNumber?: FiledSection[] | null }
interface FiledBuilding { BuildingNumber: number; region?: string; LayerNumber?: FiledFloor[] | null }

/** The buildings that are filed under a type, by their numbers. */
export function filedUnder({ id: majortype, name: majorName }: WorkType, proid: Id): EditableSource {
  let region: string | undefined
  const node = (level: number, value: number, name: string, children: BuildingNode[] = []): BuildingNode =>
    ({ id: value, value, name, ename: '', level, is_children: children.length ? 1 : 0, children })
  const showFloor = ({ LayerNumber, LayerCode, UnitNumber }: FiledFloor) => node(2, LayerNumber, LayerCode,
    // A first section 0 says that there are none.
    (Number(UnitNumber?.[0]?.UnitNumber) ? UnitNumber! : []).map(({ UnitNumber }) => node(3, UnitNumber, `${UnitNumber}施工段`)))
  const about = { proid: Number(proid), majortype: Number(majortype) }

  return {
    async read() {
      const buildings = listOf(await api.manageBuilding<FiledBuilding[]>(about))
      region = buildings[0]?.region
      return {
        buildings: buildings.map(({ BuildingNumber, LayerNumber }) =>
          node(1, BuildingNumber, `${BuildingNumber}号楼`, (LayerNumber ?? []).map(showFloor))),
        levels: [{ unit: '楼号' }, { unit: '楼层' }, { unit: '施工段' }],
      }
    },
    listFloors: async ({ children = [] }) => children,
    openAdd: ([building, floor]) => {
      const type = floor ? 3 : building ? 2 : 1
      return openPage('/pages/building/manageAdd', {
        data: { type, Bid: building?.id, Uid: floor?.id, proid, majortype, majorName, region },
      })
    },
    remove({ id }, _, [building, floor]) {
      if (!building) return api.manageDelBuilding({ ...about, number: id })
      if (!floor) return api.manageDelUnit({ ...about, number: building.id, layernumber: id })
      return api.manageDelLayer({ ...about, number: building.id, layernumber: floor.id, unitnumber: id })
    },
  }
}

interface Numbered { name: Id }

interface NumberedBuilding extends Numbered {
  LayerNumber?: Numbered[] | null
  UnitNumber?: Numbered[] | null
}

const choiceOf = ({ name: id }: Numbered): Named => ({ id, name: Number(id) === 1000 ? '屋面层' : String(id) })

/** The numbers in use, to choose from. */
export const listNumbered = async (proid: Id) =>
  listOf(await api.v2AppProjectBuildUnitFloorNumberList<NumberedBuilding[]>({ proid: Number(proid) })).map(building => {
    const sections = listIn(building.UnitNumber).map(choiceOf)
    return {
      ...choiceOf(building),
      floors: (building.LayerNumber ?? []).map(choiceOf),
      sections,
      // A first section 0 says that there are none.
      hasSections: !sections[0] || Number(sections[0].id) !== 0,
    }
  })

/** A new building, a floor of one, or a section of that. */
export function addNumber(proid: Id, number: string, building_number?: Id, layer_number?: Id) {
  if (!building_number) return api.v2AppProjectAddBuildingNumber({ proid, number })
  if (!layer_number) return api.v2AppProjectAddFloorNumber({ proid, building_number, number })
  return api.v2AppProjectAddUnitNumber({ proid, building_number, layer_number, number })
}

interface PartForm { building: Id; floor: Id; sections: Id[]; region: string }
export const filePart = ({ proid, majortype }: TypedAddress, { building, floor, sections, region }: PartForm) => api.manageAdd({
  proid: Number(proid), majortype, number: building, layernumber: floor, region,
  unitnumber: [...sections].sort((one, other) => Number(one) - Number(other)),
})
