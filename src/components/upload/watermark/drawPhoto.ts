import { drawWatermark, measureWith, type Pen } from './drawWatermark'
import { layOut, type Size } from './layout'
import type { Watermark } from './spec'

export interface PhotoOrder {
  photo: Blob
  maxWidth: number
  maxSide: number
  /** 0 to 1. */
  quality: number
  watermark: Watermark | null
  logo?: Blob
}

/** What a worker and the page each have in their own form. */
export interface CanvasTools {
  openPicture(file: Blob): Promise<CanvasImageSource & Size>
  newCanvas(size: Size): { pen: Pen; toBlob(type: string, quality: number): Promise<Blob> }
}

/** Scales a photo down to its limits, never up, and draws the watermark on it. */
export async function drawPhoto({ photo, logo, watermark, quality, ...limits }: PhotoOrder, { openPicture, newCanvas }: CanvasTools) {
  const [picture, logoPicture] = await Promise.all([
    openPicture(photo),
    logo && openPicture(logo).catch(() => undefined),
  ])
  const size = fitted(picture, limits)
  const { pen, toBlob } = newCanvas(size)
  // JPEG knows no transparency and would show it black.
  pen.fillStyle = '#ffffff'
  pen.fillRect(0, 0, size.width, size.height)
  pen.imageSmoothingQuality = 'high'
  pen.drawImage(picture, 0, 0, size.width, size.height)
  if (watermark) drawWatermark(pen, layOut(watermark, size, measureWith(pen), logoPicture), logoPicture)
  return toBlob('image/jpeg', quality)
}

export function fitted({ width, height }: Size, { maxWidth, maxSide }: { maxWidth: number; maxSide: number }): Size {
  const scale = Math.min(1, maxWidth / width, maxSide / Math.max(width, height))
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) }
}
