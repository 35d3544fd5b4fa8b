import type { Watermark } from './spec'
import { wrapText } from './wrapText'

export interface Size {
  width: number
  height: number
}

export interface Area extends Size {
  x: number
  y: number
}

interface Row {
  text: string
  x: number
  y: number
  fontSize: number
  color: string
}

/** Where everything of a watermark stands, in pixels of the photo. */
export interface WatermarkLayout {
  box: Area & { radius: number }
  bands: (Area & { color: string })[]
  logo?: Area
  rows: Row[]
}

type Measure = (text: string, fontSize: number) => number

const PAPER = 'rgba(255,255,255,0.88)'
const INK = '#222222'
const WHITE = '#ffffff'

export function layOut(watermark: Watermark, photo: Size, measure: Measure, logo?: Size): WatermarkLayout {
  const hasBands = watermark.title || watermark.logo || watermark.footer.length
  return hasBands ? layOutCard(watermark, photo, measure, logo) : layOutLines(watermark, photo, measure)
}

/** Header band with logo and title, body, footer band. */
function layOutCard(watermark: Watermark, photo: Size, measure: Measure, logo?: Size): WatermarkLayout {
  const shorter = Math.min(photo.width, photo.height)
  const margin = Math.max(1, Math.round(shorter * 0.025))
  const width = Math.min(Math.round(shorter * 0.66), photo.width - 2 * margin)
  const room = photo.height - 2 * margin

  let parts = measureCard(watermark, width, Math.max(1, Math.round(shorter * 0.026)), measure, logo)
  for (let attempt = 0; attempt < 3 && parts.height > room; attempt++) {
    parts = measureCard(watermark, width, (parts.fontSize * room) / parts.height * 0.96, measure, logo)
  }

  const { fontSize, insetX, insetY, logoCell, title, body, footer } = parts
  const x = margin
  const top = photo.height - margin - parts.height
  const bodyTop = top + parts.headerHeight
  const footerTop = bodyTop + body.height
  const titleTop = top + (parts.headerHeight - title.rows.length * title.lineHeight) / 2
  const { backgroundColor } = watermark

  return {
    box: { x, y: top, width, height: parts.height, radius: 0.35 * fontSize },
    bands: [
      { x, y: bodyTop, width, height: body.height, color: PAPER },
      { x, y: top, width, height: parts.headerHeight, color: backgroundColor },
      { x, y: footerTop, width, height: footer.height, color: backgroundColor },
      { x, y: top, width: logoCell, height: parts.headerHeight, color: WHITE },
    ],
    logo: logoCell && logo ? centred(logo, 0.86 * logoCell, { x, y: top, width: logoCell, height: parts.headerHeight }) : undefined,
    rows: [
      ...placeRows(title, x + logoCell + insetX, titleTop, WHITE),
      ...placeRows(body, x + insetX, bodyTop + insetY, INK),
      ...placeRows(footer, x + insetX, footerTop + insetY, WHITE),
    ],
  }
}

function measureCard(watermark: Watermark, width: number, fontSize: number, measure: Measure, logo?: Size) {
  const insetX = 0.65 * fontSize
  const insetY = 0.5 * fontSize
  const logoCell = logo?.width && logo.height ? 4.2 * fontSize : 0
  const inner = width - 2 * insetX

  const block = (entries: Watermark['lines'], size: number, lineHeight: number, room: number) => {
    const rows = entries.flatMap(entry => wrapText(entry, row => measure(row, size) <= room))
    return { rows, fontSize: size, lineHeight, height: rows.length * lineHeight + 2 * insetY }
  }
  const titleFont = 1.04 * fontSize
  const footerFont = 0.78 * fontSize
  const title = block([{ text: watermark.title, maxLines: 0 }], titleFont, 1.4 * titleFont, Math.max(titleFont, inner - logoCell))
  const body = block(watermark.lines, fontSize, 1.4 * fontSize, inner)
  const footer = block(watermark.footer, footerFont, 1.45 * footerFont, inner)
  if (!footer.rows.length) footer.height = 0

  const headerHeight = Math.max(logoCell, title.height)
  return { fontSize, insetX, insetY, logoCell, title, body, footer, headerHeight, height: headerHeight + body.height + footer.height }
}

/** A plain box, as wide as its longest row. */
function layOutLines({ lines }: Watermark, photo: Size, measure: Measure): WatermarkLayout {
  const fontSize = Math.max(1, Math.round(Math.min(photo.width, photo.height) * 0.032))
  const insetX = Math.round(0.7 * fontSize)
  const insetY = Math.round(0.5 * fontSize)
  const margin = Math.round(0.8 * fontSize)
  const lineHeight = Math.round(1.4 * fontSize)
  const widest = Math.max(6 * fontSize, Math.min(Math.floor(photo.width * 0.55), photo.width - 2 * margin))
  const room = Math.max(4 * fontSize, widest - 2 * insetX)

  const rows = lines.flatMap(entry => wrapText(entry, row => measure(row, fontSize) <= room))
  const longest = Math.max(...rows.map(row => measure(row, fontSize)))
  const width = Math.min(widest, Math.ceil(longest + 2 * insetX))
  const height = Math.ceil(rows.length * lineHeight + 2 * insetY - (lineHeight - fontSize))
  const y = Math.max(margin, photo.height - margin - height)

  const box = { x: margin, y, width, height }
  return {
    box: { ...box, radius: Math.round(0.28 * fontSize) },
    bands: [{ ...box, color: PAPER }],
    rows: placeRows({ rows, fontSize, lineHeight }, margin + insetX, y + insetY, INK),
  }
}

interface Block {
  rows: string[]
  fontSize: number
  lineHeight: number
}

const placeRows = ({ rows, fontSize, lineHeight }: Block, x: number, top: number, color: string): Row[] =>
  rows.map((text, index) => ({ text, x, y: top + index * lineHeight, fontSize, color }))

function centred(picture: Size, side: number, cell: Area): Area {
  const scale = Math.min(side / picture.width, side / picture.height)
  const width = picture.width * scale
  const height = picture.height * scale
  return { x: cell.x + (cell.width - width) / 2, y: cell.y + (cell.height - height) / 2, width, height }
}
