import { p } from '@/common/p'
import type { MediaItem } from './mediaItem'

/** The server's ids of the photos that it has, in the order on the screen. */
export const photoIds = (photos: MediaItem[]) => photos.flatMap(({ id }) => (id ? [Number(id)] : []))

/** A form that is sent too early would lose the photos still on their way. */
export function arePhotosSent(photos: MediaItem[]) {
  const isSending = photos.some(({ status }) => status === 'pending' || status === 'uploading')
  if (isSending) p.t('图片上传中，请稍候')
  return !isSending
}
