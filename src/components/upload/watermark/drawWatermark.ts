import type { Area, WatermarkLayout } from './layout'

export type Pen = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D

const fontOf = (size: number) => `${size}px sans-serif`

export const measureWith = (pen: Pen) => (text: string, fontSize: number) => {
  pen.font = fontOf(fontSize)
  return pen.measureText(text).width
}

export function drawWatermark(pen: Pen, { box, bands, logo, rows }: WatermarkLayout, logoPicture?: CanvasImageSource) {
  pen.save()
  traceRounded(pen, box, box.radius)
  pen.clip()
  for (const { color, x, y, width, height } of bands) {
    pen.fillStyle = color
    pen.fillRect(x, y, width, height)
  }
  if (logo && logoPicture) pen.drawImage(logoPicture, logo.x, logo.y, logo.width, logo.height)
  pen.restore()

  pen.textBaseline = 'top'
  pen.textAlign = 'left'
  for (const { text, x, y, fontSize, color } of rows) {
    pen.font = fontOf(fontSize)
    pen.fillStyle = color
    pen.fillText(text, x, y)
  }
}

function traceRounded(pen: Pen, { x, y, width, height }: Area, radius: number) {
  const right = x + width
  const bottom = y + height
  pen.beginPath()
  pen.moveTo(x + radius, y)
  pen.arcTo(right, y, right, bottom, radius)
  pen.arcTo(right, bottom, x, bottom, radius)
  pen.arcTo(x, bottom, x, y, radius)
  pen.arcTo(x, y, right, y, radius)
  pen.closePath()
}
