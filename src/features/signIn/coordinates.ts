import { listOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { storedPoint } from '@/common/location'
import { ownPlace } from '@/features/account/userRecord'
import { placeKey, placesIn, type Place, type PlacesAnswer, type Row } from './places'
import { noPoint, type Point } from './offices'

/** Where people sign in for the company or one of its projects. */
export interface CoordinateRow {
  ID: Id
  Name: string
  /** "company" for the company's own; any other is a project's. */
  location_type?: string
  PrjPositionName?: string
  PrjPositionXYVal?: string
  SignRange?: Numeric
}

interface CoordinateForm {
  proid: string
  point: Point
  range: Numeric
}

type PlaceChoice = Place & { has_coordinate?: Numeric }

const owner = () => ({ identities_id: ownPlace().identities_id })

export const listCoordinates = async () => listOf(await api.projectlocationlist<CoordinateRow[]>(owner()))

export const listPlaces = async (): Promise<PlaceChoice[]> =>
  placesIn((await api.projectlocationproject<PlacesAnswer<Row & { has_coordinate?: Numeric }>>(owner())).data)

export const tagOf = ({ location_type }: CoordinateRow) => (location_type === 'company' ? '公司' : '项目')

export function searched(rows: readonly CoordinateRow[], search: string) {
  const text = search.trim().toLowerCase()
  return rows.filter(row =>
    [row.Name, row.PrjPositionName, tagOf(row)].some(part => String(part ?? '').toLowerCase().includes(text)))
}

/** The only place that a stored coordinate can be for. */
export function placeOf({ ID, Name, location_type }: CoordinateRow): PlaceChoice {
  const type = location_type === 'company' ? 'company' : 'project'
  return { id: ID, name: Name, type, selectKey: placeKey(type, ID) }
}

export async function readCoordinate(place: string) {
  const row = (await listCoordinates()).find(row => placeOf(row).selectKey === place)
  if (!row) throw '记录不存在'
  return row
}

export const coordinateForm = (row?: CoordinateRow): CoordinateForm => row
  ? {
      proid: placeOf(row).selectKey,
      point: { address: row.PrjPositionName ?? '', ...storedPoint(row.PrjPositionXYVal) },
      range: row.SignRange ?? '',
    }
  : { proid: '', point: noPoint, range: 500 }

export function saveCoordinate({ point, range }: CoordinateForm, { type, id }: PlaceChoice) {
  const { address, longitude, latitude } = point
  const place = type === 'company' ? { company_id: id } : { prid: id }
  return api.projectsavelocation({ longitude, latitude, name: address, signrange: range, ...place })
}
