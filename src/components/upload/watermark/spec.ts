/** A text of the watermark; `maxLines` 0 sets no limit. */
export interface WatermarkEntry {
  text: string
  maxLines?: number
}

/** The watermark that a page asks for. A list alone is the body. */
export interface WatermarkSpec {
  title?: string
  /** Address or local path of a picture. */
  logo?: string
  lines?: (string | WatermarkEntry)[]
  footer?: (string | WatermarkEntry)[]
  /** Colour of the bands above and below the body. */
  backgroundColor?: string
}

export type WatermarkRequest = WatermarkSpec | WatermarkSpec['lines'] | null

export interface Watermark {
  title: string
  logo: string
  lines: Required<WatermarkEntry>[]
  footer: Required<WatermarkEntry>[]
  backgroundColor: string
}

const trimmed = (text: unknown) => String(text ?? '').trim()

/** What there is to draw; nothing when every text is blank. */
export function readSpec(given: WatermarkRequest): Watermark | null {
  const spec: WatermarkSpec = Array.isArray(given) ? { lines: given } : given ?? {}
  const watermark = {
    title: trimmed(spec.title),
    logo: trimmed(spec.logo),
    lines: readEntries(spec.lines),
    footer: readEntries(spec.footer),
    backgroundColor: spec.backgroundColor || 'rgba(100,181,204,0.85)',
  }
  return watermark.title || watermark.logo || watermark.lines.length || watermark.footer.length ? watermark : null
}

function readEntries(entries: WatermarkSpec['lines']) {
  if (!Array.isArray(entries)) return []
  return entries
    .map(entry => (typeof entry === 'object' ? entry : { text: entry }))
    .map(({ text, maxLines }) => ({ text: trimmed(text), maxLines: Math.max(0, Math.trunc(Number(maxLines)) || 0) }))
    .filter(({ text }) => text)
}
