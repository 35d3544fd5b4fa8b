import type { Id, Numeric } from '@/common/answers'
import { getImg } from '@/common/pictures'
import type { MediaItem } from '@/components/upload/mediaItem'
import type { StoredList, TextField } from './kinds'

/** A photo, film or recording of a stored journal. */
export interface StoredFile {
  id: number
  /** 6 for a recording. */
  typeid?: Id
  /** Only the number 1 means a film. */
  is_video?: Numeric
  img_url?: string | null
  /** A photo in small. */
  thumb_url?: string | null
  url?: string | null
  /** A film's picture. */
  cover_url?: string | null
  video_cover_url?: string | null
  /** The caption. */
  content?: string | null
  /** Goes along when the journal is exported. */
  is_checked?: Numeric
  /** How many people the server has counted on it. */
  person_count?: Numeric | null
}

/** What all answers with a journal have in common. */
export type StoredJournal = { [name in TextField]?: string | null } & { [name in StoredList]?: StoredFile[] | null } & {
  /** The kind; one without is an inspection. */
  type?: Numeric | null
  LogTime?: string
  construction_area?: string | null
  /** The alert of that day. */
  weather_alter?: string | null
  Weather?: string | null
  WindForce?: string | null
  WeatherNight?: string | null
  WindForceNight?: string | null
  pre_shift_person_count?: Numeric | null
}

/** The photos and films of one of its lists, or its recordings. */
export function mediaIn(journal: StoredJournal, list: StoredList): MediaItem[] {
  return (journal[list] ?? []).map((file): MediaItem => {
    const { id, img_url, thumb_url, url, content } = file
    const type = list === 'Pre_shift_audio' || Number(file.typeid) === 6 ? 'audio' : file.is_video === 1 ? 'video' : 'image'
    const whole = img_url || thumb_url || url
    return {
      id,
      type,
      url: addressOf(type === 'image' ? thumb_url || whole : whole),
      ...(type === 'image' && { fullUrl: addressOf(whole) }),
      ...(type === 'video' && { cover: addressOf(file.cover_url || file.video_cover_url) }),
      remark: content ?? '',
      status: 'success',
      checked: Boolean(Number(file.is_checked)),
    }
  }).filter(({ url }) => url)
}

const addressOf = (path?: string | null) => (path ? getImg(path) : '')
