import { reactive } from 'vue'
import { recordOf, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { downloadUrl, saveExport } from '@/common/exports'
import { minuteText } from '@/common/format'
import { operationUrl } from '@/common/request'
import { sessionToken } from '@/common/session'
import { HandleInterfaceParameters } from '@/common/signing'
import type { MediaItem } from '@/components/upload/mediaItem'
import { mediaIn, type StoredJournal } from './journal'
import { placeFacts, type JournalPlace } from './journalRows'
import { kindName, kindOf, mediaLists, type Section, type StoredList } from './kinds'
import { isHeadCount } from './personCount'

type JournalAnswer = StoredJournal & JournalPlace & {
  Pname?: string
  username?: string
  Temperature?: string | null
  TemperatureNight?: string | null
  /** 1 while its author may still change it. */
  is_day?: Numeric
}

type Media = Record<StoredList, MediaItem[]>

/** A journal as it is read; the manager's view also shows those of others. */
export async function readJournal(id: string, isManagers: boolean) {
  const journal = recordOf(await (isManagers ? api.worklogViewDetail : api.worklogone)<JournalAnswer>({ id }))
  const { LogTime = '', pre_shift_person_count: heads } = journal
  const type = Number(journal.type) || 0
  const media = Object.fromEntries(Object.values(mediaLists).map(({ stored }) => {
    const isShown = ({ type }: MediaItem) => stored === 'Pre_shift_audio' || type !== 'audio'
    return [stored, mediaIn(journal, stored).filter(isShown)]
  })) as Media
  return {
    ...journal,
    kind: kindName(type),
    time: minuteText(LogTime, LogTime.split(' ')[0]),
    sections: (kindOf(type)?.sections ?? []).map(section => toBlock(section, journal, media)),
    heads: type === 1 ? (isHeadCount(heads) ? `${heads}人` : '暂无') : undefined,
    // The user ticks some of it.
    media: reactive(media),
  }
}

function toBlock({ title, label, text, recording, media: name }: Section, journal: JournalAnswer, media: Media) {
  const list = name && mediaLists[name].stored
  const sounds = recording ? media.Pre_shift_audio : []
  const missing = !recording ? '暂无' : sounds.length || media[list!].length ? '' : '暂无录音'
  return { title, label, text: journal[text] || missing, sounds, list }
}

export type Journal = Awaited<ReturnType<typeof readJournal>>

export function factsOf(journal: Journal, author?: string) {
  const { weather_alter, Weather, Temperature, WindForce, WeatherNight, TemperatureNight, WindForceNight } = journal
  return {
    ...placeFacts(journal),
    记录人: journal.username || author,
    天气预警: weather_alter || undefined,
    白天: weatherText(Weather, Temperature, WindForce),
    晚上: weatherText(WeatherNight, TemperatureNight, WindForceNight),
  }
}

type Text = string | null | undefined

const weatherText = (weather: Text, temperature: Text, wind: Text) =>
  [weather || '--', [temperatureText(temperature), wind].filter(Boolean).join('·')].filter(Boolean).join(' ')

export function temperatureText(degrees: Text) {
  const text = degrees?.trim().replace(/\//g, '~') ?? ''
  return !text || /[℃度]/.test(text) ? text : `${text}℃`
}

/** Makes a table of a journal, with the photos and films that were ticked. */
export function exportJournal(id: string, media: Media) {
  const ticked = Object.entries(media).filter(([list]) => list !== 'Pre_shift_audio').map(([list, items]) =>
    [list.toLowerCase(), items.filter(({ checked }) => checked).map(({ id }) => id).join()])
  const params = HandleInterfaceParameters({ token: sessionToken(), id, ...Object.fromEntries(ticked) })
  return saveExport(downloadUrl(operationUrl('v5/worklog-view/export'), params), 500)
}
