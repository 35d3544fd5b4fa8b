import { addOnce } from '@/common/addOnce'
import { isGiven, listOf, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { m } from '@/common/m'
import type { MediaItem } from '@/components/upload/mediaItem'
import { photoIds } from '@/components/upload/photos'
import { storage } from '@/kit/storage'
import { mediaIn, type StoredJournal } from './journal'
import {
  journalKinds, kindName, kindOf, mediaLists, type JournalType, type MediaList, type Section, type SentList, type TextField,
} from './kinds'
import { isHeadCount, type PersonCounts } from './personCount'

/** The weather as it was typed, or as the weather service told it. */
export type DayWeather = Record<`${'day' | 'night'}_${'weather' | 'wind' | 'min' | 'max'}`, number | string>

export interface JournalForm extends Record<TextField, string>, Record<MediaList, MediaItem[]>, DayWeather, PersonCounts {
  /** When it was written. */
  time: string
  logType: JournalType
  /** 0 is the company itself. */
  ProjID: number | ''
  team_node_id: number | ''
  construction_area_id: number | ''
  construction_area: string
  weather_alter: string
  /** What the weather service has said, and of which day; what somebody has typed in its place stays. */
  told?: Partial<DayWeather> & { day: string }
  pre_shift_person_count: Numeric
  /** What the recording of the talk says, as it was put into the form; `null` while that is still to come. */
  transcript: string | null
  /** What the server has counted on each photo of the talk, by its id. */
  preShiftPhotoCounts: Record<string, number>
  /** No form sets these two; they go back as they came. */
  acceptance_status: Numeric
  construction_progress_id: Id
}

/** The part of a building that a journal is filed against. */
export interface BuildingPart {
  building_id: Id
  floor_construction_id: Id
  project_id: Id
  project_name: string
  province_id: Id
  project_part_name: string
}

const each = <Name extends string, Value>(names: readonly Name[], value: (name: Name) => Value) =>
  Object.fromEntries(names.map(name => [name, value(name)])) as Record<Name, Value>

const partFields = [
  'building_id', 'floor_construction_id', 'project_id', 'project_name', 'province_id', 'project_part_name',
] as const satisfies (keyof BuildingPart)[]

/** What the page was told of it, and nothing else that an address may hold. */
export const partIn = (params: Partial<Record<keyof BuildingPart, string>>) =>
  (params.building_id ? each(partFields, name => params[name] ?? '') : undefined)

const texts = [...new Set(journalKinds.flatMap(({ sections }) => sections.map(({ text }) => text)))]
const lists = Object.keys(mediaLists) as MediaList[]

/** What somebody writes into a journal, of whatever kind, and where it belongs. */
export const keptFields = [
  'ProjID', 'team_node_id', ...texts, ...lists, 'transcript', 'pre_shift_person_count', 'preShiftPhotoCounts',
  'personCountRows', 'personCountMode', 'personCountManaged', 'personCountAppliedLine',
] as const satisfies (keyof JournalForm)[]

const weatherFields = [
  'day_min', 'day_max', 'day_wind', 'day_weather', 'night_min', 'night_max', 'night_wind', 'night_weather', 'weather_alter',
] as const satisfies (keyof JournalForm)[]

/** A draft has the weather, too: it may be sent before the app, started anew, has heard of any. */
export const draftFields = [...keptFields, ...weatherFields, 'told'] as const satisfies (keyof JournalForm)[]

/** Something was written; project and team stand there by themselves. */
export const isBegun = (form: JournalForm) =>
  texts.some(name => form[name]) || lists.some(name => form[name].length) || isGiven(form.pre_shift_person_count)

export const draftName = (part?: BuildingPart) =>
  ['journal_draft', ...part ? [part.building_id, part.floor_construction_id] : []].join('_')

const LAST = 'journal_last_submit'

/** The last journal that was sent, for another one like it. */
export const lastSubmit = () => storage.get<JournalForm>(LAST)
export const keepSubmit = (form: JournalForm) =>
  storage.set(LAST, each(['logType', ...keptFields], name => form[name]))

/** What is written at this hour of the day. */
const kindAt = (hour: number): JournalType => (hour < 8 ? 1 : hour < 16 ? 0 : 3)

/** What each day brings anew. */
export const beginDay = (now = m()) => ({
  time: now.format('YYYY/M/D H:mm:ss'),
  day_weather: '', day_wind: '', day_min: '', day_max: '',
  night_weather: '', night_wind: '', night_min: '', night_max: '',
  weather_alter: '',
})

export const beginJournal = (now = m()): JournalForm => ({
  ...beginDay(now),
  logType: kindAt(now.hour()),
  ProjID: '',
  team_node_id: '',
  construction_area_id: '',
  construction_area: '',
  pre_shift_person_count: '',
  transcript: '',
  preShiftPhotoCounts: {},
  acceptance_status: '',
  construction_progress_id: '',
  personCountRows: [],
  personCountMode: 'add',
  personCountManaged: false,
  personCountAppliedLine: '',
  ...each(texts, () => ''),
  ...each(lists, (): MediaItem[] => []),
})

interface JournalToChange extends StoredJournal, Partial<Record<`${'day' | 'night'}_${'min' | 'max'}`, Numeric | null>> {
  ProjID?: Id | null
  construction_area_id?: Id | null
  team_node_id?: Id | null
  acceptance_status?: Numeric | null
  construction_progress_id?: Id | null
}

/** An id of 0 means that there is none. */
const chosenId = (id?: Id | null) => Number(id) || ''
const unlessZero = (value?: Numeric | null) => (value && value !== '0' ? value : '')

export async function readJournal(id: Id): Promise<JournalForm> {
  const stored = recordOf(await api.worklogmodify<JournalToChange>({ id }))
  const counted = (stored.Pre_shift_pic ?? []).filter(({ person_count }) => isHeadCount(person_count))
  return {
    ...beginJournal(),
    time: stored.LogTime ?? '',
    logType: kindOf(stored.type ?? 0)?.type ?? 1,
    ProjID: isGiven(stored.ProjID) ? Number(stored.ProjID) : '',
    team_node_id: chosenId(stored.team_node_id),
    construction_area_id: chosenId(stored.construction_area_id),
    construction_area: stored.construction_area ?? '',
    day_weather: stored.Weather ?? '', day_wind: stored.WindForce ?? '', day_min: stored.day_min ?? '', day_max: stored.day_max ?? '',
    night_weather: stored.WeatherNight ?? '', night_wind: stored.WindForceNight ?? '',
    night_min: stored.night_min ?? '', night_max: stored.night_max ?? '',
    weather_alter: stored.weather_alter ?? '',
    pre_shift_person_count: stored.pre_shift_person_count ?? '',
    preShiftPhotoCounts: Object.fromEntries(counted.map(({ id, person_count }) => [id, Number(person_count)])),
    acceptance_status: unlessZero(stored.acceptance_status),
    construction_progress_id: unlessZero(stored.construction_progress_id),
    ...each(texts, name => stored[name] ?? ''),
    ...each(lists, name => mediaIn(stored, mediaLists[name].stored)),
  }
}

/** The photos, films and recordings of the kind that is being written. */
export const filesOf = (form: JournalForm) =>
  kindOf(form.logType)!.sections.flatMap(({ recording, media }) => [...(recording ? form[recording] : []), ...(media ? form[media] : [])])

/** The other kinds in which something stands that isn't sent with this one. */
export function unsentKinds(form: JournalForm, sent = form.logType) {
  const textsOf = ({ sections }: (typeof journalKinds)[number]) => sections.map(({ text }) => text)
  // A text that two kinds share begins no second one: that takes its photos.
  const told = textsOf(kindOf(sent)!)
  const isBegun = ({ text, media, recording }: Section) =>
    media && ((!told.includes(text) && form[text].trim()) || form[media].length || (recording && form[recording].length))
  return journalKinds.filter(kind => {
    const isUnsent = kind.type !== sent && kind.sections.some(isBegun)
    if (isUnsent) told.push(...textsOf(kind))
    return isUnsent
  })
}

/** What keeps a journal from being sent; empty when nothing does. */
export function faultIn(form: JournalForm) {
  const { name, sections } = kindOf(form.logType)!
  const hasText = ({ text }: Section) => form[text].trim() !== ''
  // Photos that aren't up yet have a message of their own.
  const hasMedia = ({ media }: Section) => media !== undefined && form[media].length > 0
  const needed = sections.find(({ isRequired }) => isRequired)
  if (!needed) {
    const titles = sections.map(({ title }) => title).join('、')
    return sections.some(section => hasText(section) && hasMedia(section)) ? '' : `${titles}中，至少一项需同时填写文字并上传照片或视频`
  }
  if (!hasText(needed)) return `请输入${needed.label ?? needed.title}`
  return hasMedia(needed) ? '' : `请上传${name}的照片或视频`
}

interface SentFile {
  xfilesid: Id
  content: string
}
const sentFiles = (items: MediaItem[]): SentFile[] =>
  items.flatMap(({ id, remark }) => (id ? [{ xfilesid: id, content: remark ?? '' }] : []))

/** The record that is sent: only what belongs to its kind. */
export function toSend(form: JournalForm, part?: BuildingPart) {
  const { type, sections } = kindOf(form.logType)!
  const { pre_shift_person_count, acceptance_status, construction_progress_id } = form
  const media = sections.flatMap(({ recording, media }) => [recording ?? [], media ?? []].flat())
  return {
    ...part,
    type,
    ProjID: form.ProjID,
    construction_area_id: form.construction_area_id || 0,
    construction_area: form.construction_area,
    day_min: form.day_min, day_max: form.day_max, day_wind: form.day_wind, day_weather: form.day_weather,
    night_min: form.night_min, night_max: form.night_max, night_wind: form.night_wind, night_weather: form.night_weather,
    weather_alter: form.weather_alter,
    team_node_id: form.team_node_id || 0,
    ...each(sections.map(({ text }) => text), name => form[name]),
    ...Object.fromEntries(media.map(name => [mediaLists[name].sent, sentFiles(form[name])])) as { [List in SentList]?: SentFile[] },
    ...(type === 1 && isGiven(pre_shift_person_count) && { pre_shift_person_count: Number(pre_shift_person_count) }),
    ...(type === 2 && { acceptance_status }),
    ...(type === 3 && { construction_progress_id }),
  }
}

/** All days, even if the phone's clock is wrong. */
const always = { start: '2000-01-01', end: '2099-12-31' }

export const addJournal = addOnce('日志', {
  async toSend(form: JournalForm, part?: BuildingPart, weather?: Promise<unknown>) {
    // Whoever brings back the last journal is quicker than the weather.
    await weather
    return toSend(form, part)
  },
  send: api.workloglogaddpost,
  about: ({ type }) => kindName(type),
  async list({ type }) {
    const own = { mine: 1, staff: 0, types: String(type), ...always, pagenum: 0, pagesize: 5 }
    return listOf(await api.worklogViewList<{ ID?: Id; id?: Id }[]>(own)).map(({ ID, id = ID! }) => ({ id }))
  },
  async asSent({ id }) {
    const { data } = await api.worklogone<StoredJournal>({ id })
    return Object.fromEntries(Object.values(mediaLists).map(({ sent, stored }) =>
      [sent, photoIds(mediaIn(data, stored)).map(xfilesid => ({ xfilesid }))]))
  },
  // No journal goes without photos, which belong to it alone.
  showsEnough: true,
  filledIn: weatherFields,
  change: ({ id }, sent) => api.worklogmodifypost({ ...sent, id }),
})

export const changeJournal = (id: Id, form: JournalForm) => api.worklogmodifypost({ ...toSend(form), id })
