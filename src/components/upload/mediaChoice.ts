import { shallowRef, type Ref } from 'vue'
import type { Numeric } from '@/common/answers'
import { busy } from '@/common/busy'
import { checkPermissions } from '@/common/permissions'
import { fileSize, saveFile } from '@/kit/files'
import { log } from '@/kit/log'
import { compressVideo, pickMedia, pickPhotos, type Media, type MediaSource } from '@/kit/media'
import { getFileExt, isGifFile, isUsableLocalFile, removeLocalFiles, unusable } from './localFile'
import { toEntry, type UploadEntry } from './mediaItem'
import { addImageWatermark, compressImage } from './watermark/redrawPhoto'
import type { WatermarkRequest } from './watermark/spec'

const PURPOSE = '选择图片/视频，并缓存未上传成功的文件以便下次继续编辑'
const MOST_AT_ONCE = 9

export interface ChoiceSettings {
  disabled?: boolean
  video?: boolean
  sourceType: MediaSource[]
  maxCount: Numeric
  multiple: boolean
  /** Lifts the limit of nine files at once. */
  cancelLimit?: boolean
  limitType: string[]
  videoLimitType: string[]
  /** In bytes, of the file that would be sent. */
  maxSize: number
  compress: boolean
  /** A percentage. */
  imageQuality: number
  imageMaxWidth: number
  watermarkMaxSide: number
  /** Called for each photo. */
  watermark?: () => WatermarkRequest | Promise<WatermarkRequest>
}

interface ChoiceReports {
  tip(text: string): void
  exceed(file: Media): void
  oversize(file: Media): void
  /** A lasting copy was made, or not: then `dest` is empty. */
  copied(copy: { src: string; dest: string }): void
  chooseFail(failure: unknown): void
  /** All picked files have been looked at; these are now in the list. */
  chosen(added: UploadEntry[]): void
}

interface Shelf {
  items: Readonly<Ref<UploadEntry[]>>
  add(item: UploadEntry): UploadEntry
}

/** Lets the user pick photos and videos, and puts them into the list ready to be sent. */
export function useMediaChoice(settings: ChoiceSettings, { items, add }: Shelf, report: ChoiceReports) {
  const logos = new Map<string, Promise<Blob | undefined>>()
  const room = () => Number(settings.maxCount) - items.value.length

  async function selectFile() {
    if (settings.disabled) return
    if (room() <= 0) return report.tip('超出最大允许的文件个数')
    await checkPermissions(['CAMERA', 'READ_EXTERNAL_STORAGE', 'WRITE_EXTERNAL_STORAGE'], choose, PURPOSE)
  }

  async function choose() {
    const { video, sourceType, multiple, cancelLimit } = settings
    const most = !multiple ? 1 : cancelLimit ? room() : Math.min(room(), MOST_AT_ONCE)
    const pick = video ? pickMedia : pickPhotos
    const picked = await pick({ count: most, sources: sourceType }).catch(report.chooseFail)
    if (picked) await take(picked)
  }

  async function take(picked: Media[]) {
    const { compress, watermark } = settings
    logos.clear()
    const files = settings.multiple ? picked : picked.slice(0, 1)
    const current = shallowRef(0)
    const work = prepareAll(files, current)
    // Nine photos take a cheap phone a quarter of a minute.
    const place = () => (files.length > 1 ? ` ${current.value}/${files.length}` : '')
    const waiting = () => (watermark ? '处理中...' : '压缩中...') + place()
    report.chosen(await (compress || watermark ? busy(work, waiting) : work))
  }

  async function prepareAll(files: Media[], current: Ref<number>) {
    const added: UploadEntry[] = []
    for (const file of files) {
      current.value++
      const item = isRefused(file) ? undefined : await prepare(file)
      if (item) added.push(add(item))
      removeLocalFiles([file.path, file.thumbnail].filter(path => path !== item?.url && path !== item?.cover))
    }
    return added
  }

  /** Says why, when a file can't be taken. */
  function isRefused(file: Media) {
    const { limitType, videoLimitType } = settings
    const extension = getFileExt(file.name)
    const allowed = file.kind === 'video' ? videoLimitType : limitType
    if (extension && !allowed.some(type => type.toLowerCase() === extension)) {
      report.tip(`不允许选择${extension}格式的文件`)
      return true
    }
    if (room() > 0) return false
    report.exceed(file)
    report.tip('超出最大允许的文件个数')
    return true
  }

  async function prepare(file: Media): Promise<UploadEntry | undefined> {
    const ready = await shrink(file)
    const size = await fileSize(ready).catch(() => file.size)
    if (size > settings.maxSize) {
      removeLocalFiles([ready])
      report.oversize(file)
      report.tip('超出允许的文件大小')
      return
    }
    const path = await persistForCache(ready)
    if (!await isUsableLocalFile(path)) {
      removeLocalFiles([path])
      report.tip(unusable(file.kind))
      return
    }

    const cover = file.thumbnail ? await persistForCache(file.thumbnail) : ''
    const details = { ...file, path: ready, originPath: file.path, size }
    return { ...toEntry({ url: path, type: file.kind, cover, file: details }), error: false }
  }

  function shrink({ kind, name, path }: Media) {
    if (kind === 'video') return settings.compress ? compressVideo(path) : path
    return isGifFile(name) ? path : preparePhoto(path)
  }

  /** A photo whose watermark can't be drawn goes up without one. */
  async function preparePhoto(path: string) {
    const { watermark, compress, imageQuality, imageMaxWidth, watermarkMaxSide } = settings
    const limits = { quality: imageQuality / 100, maxWidth: compress ? imageMaxWidth : Infinity }
    try {
      const stamped = await addImageWatermark(path, await watermark?.() ?? null, { ...limits, maxSide: watermarkMaxSide, logos })
      if (stamped !== path) return stamped
    } catch (error) {
      log.warn('水印绘制失败', error)
    }
    return compress ? compressImage(path, limits).catch(() => path) : path
  }

  /** The phone clears temporary files; a photo must outlast a failed upload. */
  async function persistForCache(path: string) {
    const kept = await saveFile(path).catch(() => path)
    if (kept !== path) removeLocalFiles([path])
    report.copied({ src: path, dest: kept === path ? '' : kept })
    return kept
  }

  return selectFile
}
