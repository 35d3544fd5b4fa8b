import { showFullScreen } from './fullScreen'
import { newCanvas, openPicture } from './canvas'
import { chooseFiles } from './chooseFiles'
import { onPhone } from './device'
import { showOverlay, showToast } from './feedback'
import { fileUrl, readFile, removeFile, tempFile } from './files'
import { log } from './log'
import { PhoneError } from './phoneError'

export interface Media {
  /** A temporary file. */
  path: string
  size: number
  kind: 'image' | 'video'
  name: string
  /** In seconds, when the phone tells it. */
  duration?: number
  /** A video's picture, as a temporary file. */
  thumbnail?: string
}

export type MediaSource = 'camera' | 'album'

export interface PickOptions {
  count?: number
  sources?: MediaSource[]
}

/** Photos of the user's choice. Backing out fails with an `errMsg` that contains "cancel". */
export const pickPhotos = (options: PickOptions = {}) => pick(false, options)

/** Photos and videos, mixed. */
export const pickMedia = (options: PickOptions = {}) => pick(true, options)

async function pick(withVideos: boolean, { count = 9, sources = ['album', 'camera'] }: PickOptions) {
  const picked = await (onPhone()
    ? (await import('./mediaOnPhone')).pick({ withVideos, count, sources })
    : pickInBrowser(withVideos, count, sources)).catch(tellFailure)
  return picked.some(isHeic) ? asJpegs(picked) : picked
}

function tellFailure(failure: PhoneError): never {
  if (!failure.errMsg.includes('cancel')) showToast('未获取到照片或视频，请重试')
  throw failure
}

async function pickInBrowser(withVideos: boolean, count: number, sources: MediaSource[]) {
  const files = await chooseFiles({
    accept: withVideos ? 'image/*,video/*' : 'image/*',
    many: count > 1,
    // Without it the browser of a phone offers both, album and camera.
    camera: sources.includes('album') ? undefined : 'back',
  })
  // The browser can't be told how many; the caller says which it leaves.
  return Promise.all(files.map(toMedia))
}

const isHeic = ({ name }: Media) => /\.hei[cf]$/i.test(name)

/** Only iPhones know the format in which they keep photos. */
async function asJpegs(picked: readonly Media[]) {
  const done = showOverlay('处理中...')
  const media: Media[] = []
  // One after the other: each takes a good part of the phone's memory. What the phone can't read stays as it is.
  for (const item of picked) media.push(isHeic(item) ? await toJpeg(item).catch(() => item) : item)
  done()
  return media
}

/** The largest canvas of an iPhone holds 16 megapixels. */
const LONGEST_SIDE = 4096

async function toJpeg(photo: Media): Promise<Media> {
  const picture = await openPicture(await readFile(photo.path))
  const scale = Math.min(1, LONGEST_SIDE / Math.max(picture.width, picture.height))
  const size = { width: Math.round(picture.width * scale), height: Math.round(picture.height * scale) }
  const { pen, toBlob } = newCanvas(size)
  pen.drawImage(picture, 0, 0, size.width, size.height)
  const jpeg = await toBlob('image/jpeg', 0.9)
  const name = photo.name.replace(/\w+$/, 'jpg')
  await removeFile(photo.path).catch(() => {})
  return { ...photo, name, path: tempFile(jpeg, name), size: jpeg.size }
}

/**
 * Films until the user or the time ends it. Some phones' cameras don't keep to that, and a browser without a camera lets
 * the user choose a film: its `duration` tells.
 */
export async function recordVideo(maxSeconds: number): Promise<Media> {
  if (onPhone()) {
    const film = await (await import('./mediaOnPhone')).recordVideo(maxSeconds)
    return { ...film, duration: (await openFilm(film.path, 'loadedmetadata')).duration }
  }
  const film = await showFullScreen<File | undefined>((await import('./FilmCamera.vue')).default, undefined, { maxSeconds })
  if (!film) throw new PhoneError('recordVideo:fail cancel')
  return toMedia(film)
}

/** A smaller copy of a film; the film itself in browsers and wherever a copy can't be made. */
export async function compressVideo(path: string) {
  if (!onPhone()) return path
  const { compressVideo } = await import('./mediaOnPhone')
  return compressVideo(path).catch(error => {
    log.warn('视频压缩失败', error)
    return path
  })
}

async function toMedia(file: File): Promise<Media> {
  const path = tempFile(file)
  const kind = file.type.startsWith('video/') ? 'video' : 'image'
  return { path, size: file.size, kind, name: file.name, ...(kind === 'video' && await lookInto(path)) }
}

/** Waits until the web view has read so much of a film, or can't. */
async function openFilm(path: string, event: 'loadedmetadata' | 'loadeddata') {
  const src = await fileUrl(path)
  const video = Object.assign(document.createElement('video'), { muted: true, playsInline: true, preload: 'auto', src })
  const hasCome = await new Promise<boolean>(resolve => {
    video.addEventListener(event, () => resolve(true))
    video.onerror = () => resolve(false)
    setTimeout(() => resolve(false), 3000)
  })
  return { video, hasCome, duration: Number.isFinite(video.duration) ? video.duration : undefined }
}

/** A video's length and first picture, as far as the browser can read it. */
async function lookInto(path: string): Promise<Pick<Media, 'duration' | 'thumbnail'>> {
  const { video, hasCome, duration } = await openFilm(path, 'loadeddata')
  if (!hasCome) return { duration }
  const canvas = newCanvas({ width: video.videoWidth, height: video.videoHeight })
  canvas.pen.drawImage(video, 0, 0)
  return { duration, thumbnail: tempFile(await canvas.toBlob('image/jpeg', 0.7), 'cover.jpg') }
}
