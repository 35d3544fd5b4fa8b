import { shallowRef } from 'vue'
import { openPicture } from './canvas'
import { askModal, chooseAction, showToast } from './feedback'
import { readFile, saveToAlbum, tempFile } from './files'
import { showFullScreen } from './fullScreen'
import type { PhoneError } from './phoneError'

export interface PictureOptions {
  /** Texts under the pictures, by position. */
  captions?: string[]
  /** In place of the offer to save the picture. */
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
  pictureShow.value = { onLongPress: offerToSave, ...options, urls, current }
}

async function offerToSave(url: string) {
  if (await chooseAction(['保存到手机']).catch(() => undefined) === undefined) return
  await saveToAlbum(url).then(
    () => showToast('图片保存成功，请到手机相册查看'),
    (error: PhoneError) => askModal({ text: `保存相册失败，errMsg：${error.errMsg ?? error.message}`, cancelText: null }),
  )
}

/** True when there were any to close. */
export function closePictures() {
  const show = pictureShow.value
  pictureShow.value = null
  show?.onClose?.()
  return show !== null
}

export interface CutSize {
  width: number
  height: number
  /** 0 to 1. */
  quality: number
}

/** Lets the user choose the part of a photo that counts; gives it as a temporary file of this size, or nothing when they back out. */
export async function cropPicture(path: string, size: CutSize) {
  const photo = await readFile(path)
  const picture = await openPicture(photo)
  const cut = await showFullScreen<Blob | undefined>((await import('./PictureCropper.vue')).default, undefined, { picture, ...size })
  return cut && tempFile(cut, `${photo.name.replace(/\.\w+$/, '')}.jpg`)
}
