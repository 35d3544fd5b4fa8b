import { listIn, listOf, settingsOf, type Id } from '@/common/answers'
import { api } from '@/common/api'

/** Where on the site somebody works, and on what. */
export interface SpecificWorkRow {
  /** Empty while not chosen; there may be a building 0. */
  number: Id
  layer: Id
  unit: Id
  process: { id: Id; type: string; child: Process[] }
}

export interface Process {
  id: Id
  name: string
}

export interface Building {
  BuildingNumber: Id
  LayerNumber?: { LayerCode: Id; UnitNumber?: { UnitNumber: Id }[] }[]
}

export interface WorkType {
  ID: Id
  MajorType: string
}

export const newRow = (): SpecificWorkRow => ({ number: '', layer: '', unit: '', process: { id: '', type: '', child: [] } })

export const listBuildings = async (proid: Id) => listOf(await api.getFloorData<Building[]>({ proid }))
export const listWorkTypes = async (proid: Id) => listOf(await api.getType<WorkType[]>({ proid }))
export const listProcesses = async (proid: Id, typeid: Id) =>
  listOf(settingsOf(await api.getProcess<{ data?: Process[] }>({ proid, typeid })))

const option = (id: Id, unit = '') => ({ id, name: `${id}${unit}` })
export const buildingOptions = (buildings: readonly Building[]) => buildings.map(({ BuildingNumber }) => option(BuildingNumber, '号楼'))

const floorsIn = (buildings: readonly Building[], { number }: SpecificWorkRow) =>
  buildings.find(({ BuildingNumber }) => BuildingNumber === number)?.LayerNumber ?? []
export const floorOptions = (buildings: readonly Building[], row: SpecificWorkRow) =>
  floorsIn(buildings, row).map(({ LayerCode }) => option(LayerCode))
export const sectionOptions = (buildings: readonly Building[], row: SpecificWorkRow) =>
  listIn(floorsIn(buildings, row).find(({ LayerCode }) => LayerCode === row.layer)?.UnitNumber)
    .map(({ UnitNumber }) => option(UnitNumber, '施工段'))

/** All rows in one line. */
export const workText = (rows: readonly SpecificWorkRow[]) => rows
  .map(({ number, layer, unit, process }) => [
    number !== '' && `${number}号楼`, layer !== '' && layer, unit !== '' && `${unit}施工段`, process.child.map(({ name }) => name).join(),
  ].filter(Boolean).join())
  .filter(Boolean)
  .join('；')
