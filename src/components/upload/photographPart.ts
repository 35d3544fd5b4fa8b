import { busy } from '@/common/busy'
import { p } from '@/common/p'
import { fileSize } from '@/kit/files'
import { pickPhotos } from '@/kit/media'
import { thisPage } from '@/kit/pages'
import { cropPicture, type CutSize } from '@/kit/pictures'
import { removeLocalFiles } from './localFile'
import { compressImage } from './watermark/redrawPhoto'

interface WantedPart extends CutSize {
  /** Why a photo of this name can't be taken. */
  refuse?: (name: string) => string | false
  mostBytes: number
  /** What is said of a part with more. */
  tooLarge: string
}

/** A cheap phone moves a photo of this size smoothly, and what counts in it is still sharp. */
const LIMITS = { maxSide: 2000 }

/** The part of a photo that counts, as a temporary file; nothing when the user takes none, or is told why it can't be taken. */
export async function photographPart({ refuse, mostBytes, tooLarge, ...size }: WantedPart) {
  const [photo] = await pickPhotos({ count: 1, sources: ['camera', 'album'] }).catch(() => [])
  if (!photo) return
  const page = thisPage()
  const refusal = refuse?.(photo.name)
  if (refusal) {
    removeLocalFiles([photo.path])
    return void p.t(refusal)
  }
  const small = await busy(compressImage(photo.path, LIMITS).catch(() => photo.path), '处理中...')
  // The server may know a format that the phone can't draw.
  const part = page.isOnTop() ? await cropPicture(small, size).catch(() => small) : undefined
  const isTooLarge = part !== undefined && await fileSize(part).catch(() => 0) > mostBytes
  const kept = isTooLarge ? undefined : part
  removeLocalFiles([photo.path, small, part].filter(file => file !== kept))
  if (isTooLarge) p.t(tooLarge)
  return kept
}
