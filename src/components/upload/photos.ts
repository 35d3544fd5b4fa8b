import type { Id } from '@/common/answers'
import { p } from '@/common/p'
import { askModal } from '@/kit/feedback'
import type { MediaItem } from './mediaItem'

/** A photo as pages list it for the grid: some name the server's id as the server does, some keep only the address. */
export interface PagePhoto extends MediaItem {
  xfileid?: Id
}

/** Stands for the id of a photo that the server has but whose page doesn't know it. */
const UNKNOWN_ID = -1

/** The server's ids of the photos that it has, in the order on the screen. */
export const photoIds = (photos: MediaItem[]) =>
  photos.flatMap(({ id }) => (id && Number(id) !== UNKNOWN_ID ? [Number(id)] : []))

/**
 * Whether a form may go out. It never leaves without photos unnoticed: those on their way are waited for, and the user
 * decides about failed ones, unless the form `needsAll`.
 */
export async function arePhotosSent(photos: readonly MediaItem[], { needsAll = false } = {}) {
  const missing = photos.filter(({ id }) => !id)
  if (!missing.length) return true
  if (missing.some(({ status }) => status !== 'fail')) p.t(needsAll ? '附件上传中，请稍候' : '图片上传中，请稍候')
  else if (needsAll) p.t('有附件未上传成功，请重试上传后再提交')
  else return askModal({ text: `有${missing.length}张图片未上传成功，不带这些图片提交吗？`, confirmText: '仍然提交' })
  return false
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
