import type { Id } from '@/common/answers'
import type { UploadAnswer } from './sendFile'

export type MediaType = 'image' | 'video' | 'audio'

/** A photo or video of a form, as its page keeps it. */
export interface MediaItem {
  /** The file's address once it's uploaded, before that its path on the phone. */
  url: string
  /** The whole picture, when `url` is a small version. */
  fullUrl?: string
  /** The server's id of the file; none while it isn't uploaded. */
  id?: Id | null
  type?: MediaType
  remark?: string
  /** A video's picture. */
  cover?: string
  /** Of a recording, in seconds. */
  duration?: number
  /** Chosen in a `MediaGrid`. */
  checked?: boolean
  status?: 'pending' | 'uploading' | 'success' | 'fail'
  file?: unknown
}

/** An item inside the control, with what its upload is doing. */
export interface UploadEntry extends MediaItem {
  key: number
  id: Id | null
  type: MediaType
  remark: string
  cover: string
  /** 100 means uploaded. */
  progress: number
  /** The last attempt failed. */
  error: boolean
  /** Its turn will come without a tap. */
  waiting: boolean
  response: UploadAnswer | null
}

let nextKey = 1

const idOf = ({ id }: MediaItem) => id || null

/** An item that a page gives: without an id it's one that failed earlier. */
export function toEntry(item: MediaItem): UploadEntry {
  const id = idOf(item)
  return {
    ...item,
    key: nextKey++,
    id,
    type: item.type ?? 'image',
    remark: item.remark ?? '',
    cover: item.cover ?? '',
    progress: id ? 100 : 0,
    error: !id,
    waiting: false,
    response: null,
  }
}

export function toMediaItem({ url, fullUrl, id, type, remark, cover, duration, progress, error }: UploadEntry): MediaItem {
  const status = id ? 'success' : error ? 'fail' : progress > 0 && progress < 100 ? 'uploading' : 'pending'
  return {
    url,
    ...(fullUrl && { fullUrl }),
    id,
    type,
    remark,
    status,
    ...(type === 'video' && { cover }),
    ...(type === 'audio' && { duration }),
  }
}

export const isSameFile = (one: MediaItem, other: MediaItem) => one.url === other.url && idOf(one) === idOf(other)

const isSameItem = (one: MediaItem, other: MediaItem) =>
  isSameFile(one, other) &&
  (one.type ?? 'image') === (other.type ?? 'image') &&
  (one.remark ?? '') === (other.remark ?? '') &&
  (one.cover ?? '') === (other.cover ?? '')

export const isSameList = (one: readonly MediaItem[], other: readonly MediaItem[]) =>
  one.length === other.length && one.every((item, index) => isSameItem(item, other[index]!))
