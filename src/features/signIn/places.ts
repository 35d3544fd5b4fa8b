import type { Id } from '@/common/answers'
import { api } from '@/common/api'
import { getDistance, location, storedPoint, type Degrees, type MapPoint } from '@/common/location'
import { isAllowed } from '@/common/permissions'
import { ownPlace } from '@/features/account/userRecord'

/** The company itself, or one of its projects. */
export interface Place {
  id: Id
  name: string
  type: 'company' | 'project'
  /** A company and a project may have the same number. */
  selectKey: string
}

/** Where somebody can sign in. */
export interface SignInPlace extends Place {
  /** In metres. */
  range: Degrees
  latitude: Degrees
  longitude: Degrees
}

export interface Row {
  id?: Id
  prid?: Id
  name?: string | null
  Name?: string | null
}

/** Projects alone come as a list. */
export type PlacesAnswer<R> = R[] | { company?: R | null; projects?: R[] | null } | null

export const placeKey = (type: string, id: Id) => `${type}_${id}`

/** The company comes before its projects. */
export function placesIn<R extends Row>(data: PlacesAnswer<R> | undefined): (R & Place)[] {
  const place = (type: Place['type'], id: Id, row: R) =>
    ({ ...row, type, id, selectKey: placeKey(type, id), name: String(row.name || row.Name || '') })
  const { company, projects } = Array.isArray(data) ? { company: null, projects: data } : data ?? {}
  return [
    ...company?.id ? [place('company', company.id, company)] : [],
    ...(projects ?? []).map(project => place('project', project.prid!, project)),
  ]
}

export async function listSignInPlaces(): Promise<SignInPlace[]> {
  const { identities_id } = ownPlace()
  const { data } = await api.getProjectsV5<PlacesAnswer<Row & { sign_range?: Degrees; prj_position_xyval?: string }>>({ identities_id })
  return placesIn(data).map(({ id, name, type, selectKey, sign_range = '', prj_position_xyval }) =>
    ({ id, name, type, selectKey, range: sign_range, ...storedPoint(prj_position_xyval) }))
}

const isKnown = ({ latitude, longitude }: SignInPlace) => latitude !== '' && longitude !== ''

/** Of two at the same distance the first. */
export function nearestPlace(places: readonly SignInPlace[], here: MapPoint) {
  const distances = places.map(place =>
    (isKnown(place) ? getDistance(here.latitude, here.longitude, place.latitude, place.longitude) : Infinity))
  const least = Math.min(...distances)
  return Number.isFinite(least) ? places[distances.indexOf(least)] : undefined
}

/** Nobody asked for it, so nobody is told when it can't be found, nor asked once they have left the form. */
export async function findNearest(places: readonly SignInPlace[], purpose: string, isWanted: () => boolean) {
  if (!places.length || !isWanted() || !await isAllowed(['ACCESS_FINE_LOCATION'], purpose)) return undefined
  const here = await location({ isSilent: true }).catch(() => undefined)
  return here && nearestPlace(places, here)
}

/** Whether somebody stands at a place; a place without a point or a range can't tell. */
export function standing(place: SignInPlace, here: MapPoint): 'inside' | 'outside' | 'unknown' {
  const range = Number.parseFloat(String(place.range))
  if (!isKnown(place) || Number.isNaN(range)) return 'unknown'
  return getDistance(here.latitude, here.longitude, place.latitude, place.longitude) > range ? 'outside' : 'inside'
}
