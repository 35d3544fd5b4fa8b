import { getImg } from '@/common/pictures'
import type { WatermarkSpec } from '@/components/upload/watermark/spec'
import type { DayWeather } from './journalForm'

interface Clock {
  hour(): number
  minute(): number
  second(): number
}

/** Days last from six to six. */
export const partAt = (time: Pick<Clock, 'hour'>) => (time.hour() >= 6 && time.hour() < 18 ? 'day' : 'night')

/** The weather of an hour: days rise from their lowest at six to their highest at two, nights fall until six. */
export function weatherAt(weather: DayWeather, time: Clock) {
  const hour = time.hour() + time.minute() / 60 + time.second() / 3600
  const part = partAt(time)
  const known = [weather[`${part}_min`], weather[`${part}_max`]]
    .filter(degrees => String(degrees).trim() !== '' && Number.isFinite(Number(degrees))).map(Number)
  const [low, high] = [Math.min(...known), Math.max(...known)]
  const warmth = part === 'day'
    ? (hour <= 14 ? (hour - 6) / 8 : (18 - hour) / 4)
    : 1 - (hour >= 18 ? hour - 18 : hour + 6) / 12
  const degrees = known.length ? `${Math.round(low + (high - low) * warmth)}℃` : ''
  return [String(weather[`${part}_weather`]).trim(), degrees].filter(Boolean).join(' ')
}

export interface Wind {
  name: string
  code: string
}

export const windText = ({ name, code }: Wind) => `${name}（${code}）`

const UNKNOWN = '未获取'

export function coordinate(value: unknown, [positive, negative]: string) {
  const degrees = value === undefined || value === '' ? NaN : Number(value)
  return Number.isFinite(degrees) ? `${Math.abs(degrees).toFixed(6)}°${degrees < 0 ? negative : positive}` : UNKNOWN
}

/** The units of a project by their part in it; `firm_b` is the general contractor. */
export type Units = Record<string, { name?: string; type_name?: string; logo?: string } | null>

interface Shot {
  project?: { name: string; units: Units }
  area: string
  about: string
  team: string
  weather: string
  time: string
  address: string
  longitude?: string
  latitude?: string
}

/** What is written on a journal's photo. */
export function watermarkOf({ project, area, about, team, weather, time, address, longitude, latitude }: Shot): WatermarkSpec {
  const units = project?.units ?? {}
  const said = (name: string, value: string) => (value.trim() ? [`${name}：${value.trim()}`] : [])
  const logo = units.firm_b?.logo
  return {
    title: project?.name ?? '工作日志',
    logo: logo ? getImg(logo) : '',
    lines: [
      ...said('施工区域', area),
      ...said('施工内容', about).map(text => ({ text, maxLines: 2 })),
      ...said('负责班组', team),
      ...said('天气', weather),
      `拍摄时间：${time}`,
      `地点：${address || UNKNOWN}`,
      `经度：${coordinate(longitude, 'EW')}`,
      `纬度：${coordinate(latitude, 'NS')}`,
    ],
    footer: Object.entries(units).flatMap(([kind, unit]) => {
      const [name, type] = [unit?.name?.trim(), unit?.type_name?.trim()]
      return kind !== 'firm_b' && name && type && type !== '总包单位' ? [`${type}：${name}`] : []
    }),
    backgroundColor: 'rgba(100,181,204,0.85)',
  }
}
