import { withTimeout } from '@/common/timing'
import { newCanvas, openPicture } from '@/kit/canvas'
import { readFile, tempFile } from '@/kit/files'
import { drawPhoto, type PhotoOrder } from './drawPhoto'
import { readSpec, type WatermarkRequest } from './spec'

const PATIENCE_MS = 8000

interface PhotoLimits {
  /** 0 to 1. */
  quality?: number
  maxWidth?: number
  maxSide?: number
}

interface StampOptions extends PhotoLimits {
  /** What photos that are stamped one after the other share: each logo is waited for once, even if it doesn't come. */
  logos?: Map<string, Promise<Blob | undefined>>
}

/** A new JPEG with the watermark in its lower left corner; the photo itself when the spec has nothing to draw. */
export async function addImageWatermark(
  path: string, spec: WatermarkRequest, { maxSide = 1280, logos = new Map(), ...limits }: StampOptions = {},
) {
  const watermark = readSpec(spec)
  if (!path || !watermark) return path
  const { logo } = watermark
  if (logo && !logos.has(logo)) {
    logos.set(logo, withTimeout(readFile(logo), PATIENCE_MS, 'logo timeout').catch(() => undefined))
  }
  return redraw(path, { ...limits, maxSide, watermark, logo: await logos.get(logo) })
}

/** A smaller copy of a photo, or the photo itself when a copy wouldn't be smaller. */
export const compressImage = (path: string, limits: PhotoLimits = {}) => redraw(path, { ...limits, watermark: null })

async function redraw(path: string, wanted: PhotoLimits & Pick<PhotoOrder, 'watermark' | 'logo'>) {
  const photo = await readFile(path)
  const order = { quality: 0.8, maxWidth: Infinity, maxSide: Infinity, ...wanted, photo }
  const copy = await drawInWorker(order) ?? await drawPhoto(order, { openPicture, newCanvas })
  if (!order.watermark && copy.size >= photo.size) return path
  return tempFile(copy, `${photo.name.replace(/\.\w+$/, '')}.jpg`)
}

/**
 * A photo of twelve megapixels takes seconds on a cheap phone; meanwhile the page stays alive. Gives nothing where the
 * web view can't draw in a worker.
 */
async function drawInWorker(order: PhotoOrder) {
  if (typeof OffscreenCanvas === 'undefined') return
  const worker = new Worker(new URL('./photoWorker.ts', import.meta.url), { type: 'module' })
  const delivery = new Promise<Blob | undefined>(resolve => {
    worker.onerror = () => resolve(undefined)
    worker.onmessage = ({ data }: MessageEvent<Blob | undefined>) => resolve(data)
  })
  worker.postMessage(order)
  return withTimeout(delivery, PATIENCE_MS, 'canvas export timeout').finally(() => worker.terminate())
}
