import { shallowRef } from 'vue'

export interface PictureOptions {
  /** Texts under the pictures, by position. */
  captions?: string[]
  onLongPress?: (url: string) => void
  onClose?: () => void
}

export interface PictureShow extends PictureOptions {
  urls: string[]
  current: number
}

/** The pictures shown over the whole screen, above all pages. */
export const pictureShow = shallowRef<PictureShow | null>(null)

export function showPictures(urls: string[], current = 0, options: PictureOptions = {}) {
  pictureShow.value = { ...options, urls, current }
}

/** True when there were any to close. */
export function closePictures() {
  const show = pictureShow.value
  pictureShow.value = null
  show?.onClose?.()
  return show !== null
}
