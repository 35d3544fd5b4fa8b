import { showFullScreen } from './fullScreen'
import { newCanvas } from './canvas'
import { chooseFiles } from './chooseFiles'
import { onPhone } from './device'
import { tempFile } from './files'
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

async function pick(withVideos: boolean, { count = 9, sources = ['album', 'camera'] }: PickOptions): Promise<Media[]> {
  if (onPhone()) return (await import('./mediaOnPhone')).pick({ withVideos, count, sources })
  const files = await chooseFiles({
    accept: withVideos ? 'image/*,video/*' : 'image/*',
    many: count > 1,
    // Without it the browser of a phone offers both, album and camera.
    camera: sources.includes('album') ? undefined : 'back',
  })
  // The browser can't be told how many; the caller says which it leaves.
  return Promise.all(files.map(toMedia))
}

/** Films until the user or the time ends it. A browser without a camera lets the user choose a film, of any `duration`. */
export async function recordVideo(maxSeconds: number): Promise<Media> {
  if (onPhone()) return (await import('./mediaOnPhone')).recordVideo(maxSeconds)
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

/** A video's length and first picture, as far as the browser can read it. */
async function lookInto(path: string): Promise<Pick<Media, 'duration' | 'thumbnail'>> {
  const video = Object.assign(document.createElement('video'), { muted: true, playsInline: true, preload: 'auto', src: path })
  const hasPicture = await new Promise<boolean>(resolve => {
    video.onloadeddata = () => resolve(true)
    video.onerror = () => resolve(false)
    setTimeout(() => resolve(false), 3000)
  })
  const duration = Number.isFinite(video.duration) ? video.duration : undefined
  if (!hasPicture) return { duration }
  const canvas = newCanvas({ width: video.videoWidth, height: video.videoHeight })
  canvas.pen.drawImage(video, 0, 0)
  return { duration, thumbnail: tempFile(await canvas.toBlob('image/jpeg', 0.7), 'cover.jpg') }
}
