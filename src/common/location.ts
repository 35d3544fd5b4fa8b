import { MAP_SERVICE_KEY, MAP_SERVICE_URL } from '@/config'
import { showToast } from '@/kit/feedback'
import { sendRequest } from '@/kit/http'
import { getPosition, type Position, type PositionOptions } from '@/kit/location'
import type { Numeric } from './answers'

export interface LocationOptions extends PositionOptions {
  /** Looks up the postal address too. */
  geocode?: boolean
  /** A failure is told to the caller only. */
  isSilent?: boolean
}

/** A position in the map service's coordinates, as the decimal texts that it wrote. */
export interface MapPoint {
  longitude: string
  latitude: string
}

export interface Address {
  country: string
  province: string
  city: string
  district: string
  street: string
  streetNum: string
  poiName: string
  cityCode: string
  formatted_address: string
}

export type LocationResult = Omit<Position, 'longitude' | 'latitude'> & MapPoint & { address?: Address }

interface MapAnswer {
  status: Numeric
  info?: string
  locations?: string
  regeocode?: Regeocode
}

/** The service writes an empty list where a field has no value. */
type MapText = string | [] | null | undefined

interface Regeocode {
  formatted_address?: MapText
  pois?: { name?: MapText }[]
  addressComponent?: {
    country?: MapText
    province?: MapText
    city?: MapText
    district?: MapText
    township?: MapText
    citycode?: MapText
    streetNumber?: { street?: MapText; number?: MapText }
    neighborhood?: { name?: MapText }
    building?: { name?: MapText }
  }
}

const succeeded = (answer: MapAnswer) => Number(answer?.status) === 1

async function askMap(path: string, query: Record<string, string>) {
  const { body } = await sendRequest({ url: `${MAP_SERVICE_URL}/${path}`, method: 'GET', data: { ...query, key: MAP_SERVICE_KEY } })
  // An error page gives no reason that anybody should read.
  return (typeof body === 'object' && body ? body : { status: 0 }) as MapAnswer
}

/** The phone's position in map coordinates. A failed address look-up leaves the position good. */
export async function location({ geocode = false, isSilent, ...options }: LocationOptions = {}): Promise<LocationResult> {
  const reading = await getPosition(options)
  const point = await coordtransform(reading.longitude, reading.latitude, { isSilent })
  const address = geocode ? await regeo(point.longitude, point.latitude).catch(() => undefined) : undefined
  return { ...reading, ...point, ...(address && { address }) }
}

export async function coordtransform(
  lng: Degrees, lat: Degrees, { isSilent }: Pick<LocationOptions, 'isSilent'> = {},
): Promise<MapPoint> {
  const query = { locations: `${lng},${lat}`, coordsys: 'gps' }
  const fail = (reason: unknown, text = '坐标转换失败'): never => {
    if (!isSilent) showToast(text)
    throw reason
  }
  const answer = await askMap('v3/assistant/coordinate/convert', query).catch(fail)
  if (!succeeded(answer)) fail(answer, answer?.info)
  const [longitude = '', latitude = ''] = (answer.locations ?? '').split(',')
  return { longitude, latitude }
}

export async function regeo(lng: Degrees, lat: Degrees): Promise<Address> {
  const answer = await askMap('v3/geocode/regeo', { location: `${lng},${lat}`, extensions: 'all' })
  if (!succeeded(answer) || !answer.regeocode) throw answer
  return normalizeAmapAddress(answer.regeocode)
}

export function normalizeAmapAddress({ addressComponent = {}, pois = [], formatted_address }: Regeocode): Address {
  const { streetNumber, neighborhood, building } = addressComponent
  const province = amapText(addressComponent.province)
  return {
    country: amapText(addressComponent.country),
    province,
    city: amapText(addressComponent.city) || province,
    district: amapText(addressComponent.district),
    street: amapText(streetNumber?.street) || amapText(addressComponent.township),
    streetNum: amapText(streetNumber?.number),
    poiName: amapText(pois[0]?.name) || amapText(neighborhood?.name) || amapText(building?.name),
    cityCode: amapText(addressComponent.citycode),
    formatted_address: amapText(formatted_address),
  }
}

export function amapText(value: unknown) {
  const isEmpty = value === undefined || value === null || (Array.isArray(value) && !value.length)
  return isEmpty ? '' : String(value)
}

/** A point as the server keeps it, a record written as JSON text. What is missing or unreadable is empty. */
export function storedPoint(text?: string | null): { latitude: Degrees; longitude: Degrees } {
  let point: { Latitude?: Degrees; Longitude?: Degrees } | null = null
  try {
    point = JSON.parse(text || '')
  } catch {
    // Somebody may still have to choose it.
  }
  return { latitude: Number(point?.Latitude) ? point!.Latitude! : '', longitude: Number(point?.Longitude) ? point!.Longitude! : '' }
}

/** The address of a point in one line. */
export const addressText = ({ city, district, street, streetNum, poiName }: Address) =>
  [city, district, street, streetNum, poiName].join('')

const EARTH_DIAMETER_M = 12756274

export type Degrees = Numeric
const radians = (angle: Degrees) => (Number(angle) * Math.PI) / 180

/** Metres between two positions, to the nearest tenth. */
export function getDistance(lat1: Degrees, lng1: Degrees, lat2: Degrees, lng2: Degrees) {
  const [phi1, phi2] = [radians(lat1), radians(lat2)]
  const [lambda1, lambda2] = [radians(lng1), radians(lng2)]
  const h = Math.sin((phi1 - phi2) / 2) ** 2 + Math.cos(phi1) * Math.cos(phi2) * Math.sin((lambda1 - lambda2) / 2) ** 2
  return Math.round(EARTH_DIAMETER_M * Math.asin(Math.min(1, Math.sqrt(h))) * 10) / 10
}
