import { p } from '@/common/p'
import type { MediaItem } from './mediaItem'

/** A photo as pages list it for the grid: some name the server's id as the server does, some keep only the address. */
export interface PagePhoto extends MediaItem {
  xfileid?: number | string
}

/** Stands for the id of a photo that the server has but whose page doesn't know it. */
const UNKNOWN_ID = -1

/** The server's ids of the photos that it has, in the order on the screen. */
export const photoIds = (photos: MediaItem[]) =>
  photos.flatMap(({ id }) => (id && Number(id) !== UNKNOWN_ID ? [Number(id)] : []))

/** A form that is sent too early would lose the photos still on their way. */
export function arePhotosSent(photos: MediaItem[]) {
  const isSending = photos.some(({ status }) => status === 'pending' || status === 'uploading')
  if (isSending) p.t('图片上传中，请稍候')
  return !isSending
}

/**
 * The grid's photos after its page has changed its own list. The page may list what the grid has just uploaded, under the
 * address of the whole picture where the grid has that of the small one.
 */
export function followPage(photos: MediaItem[], given: PagePhoto[], before: PagePhoto[]): MediaItem[] {
  const kept = photos.filter(photo => isAmong(given, photo) || !isAmong(before, photo))
  const added = given.filter(photo => !isAmong(photos, photo) && !isAmong(before, photo))
  if (kept.length === photos.length && !added.length) return photos
  return [...kept, ...added.map(photo => ({ ...photo, id: idOf(photo) ?? UNKNOWN_ID }))]
}

function idOf({ id, xfileid }: PagePhoto) {
  const known = id || xfileid
  return known && Number(known) !== UNKNOWN_ID ? known : undefined
}

function isAmong(photos: PagePhoto[], photo: PagePhoto) {
  const id = idOf(photo)
  return photos.some(other => other.url === photo.url || (id !== undefined && String(idOf(other)) === String(id)))
}
