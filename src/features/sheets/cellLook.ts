import type { Cell, CellKind } from './cell'

const LINES = /^(dotted|dashed|double)$/
const lineOf = (name = 'none') => name !== 'none' && `${/medium|thick/i.test(name) ? 2 : 1}px ${LINES.exec(name)?.[0] ?? 'solid'}`

/** Nothing that the server names may bring more than one word into a style. */
const word = (text = '') => /^[a-z-]+$/.test(text) && text
const EDGES = ['top', 'right', 'bottom', 'left'] as const
const fields: readonly CellKind[] = ['text', 'textOrChoice', 'capacities', 'time']

/** Paper is read from nearer than a phone, and touched by no finger. Both in rpx. */
const LEAST_LETTERS = 26
const LEAST_FIELD = 92

/**
 * Where a cell stands and how it looks, as one text with `rpx` in px: a sheet has thousands of cells, and the cheapest phones
 * must draw them.
 */
export function lookOf({ kind, columns, rows, minHeight, style: { font = {}, alignment = {}, borders = {} } }: Cell, rpx: number) {
  const inPx = (length: number) => `${length * rpx}px`
  const look: Record<string, string | false> = {
    'grid-area': `span ${rows} / span ${columns}`,
    'min-height': inPx(kind === 'fixed' ? minHeight : Math.max(minHeight, LEAST_FIELD)),
    'justify-content': word(alignment.horizontal),
    'align-items': word(alignment.vertical),
    'text-align': word(fields.includes(kind) ? alignment.horizontal?.replace('flex-', '') : font.horizontal),
    'font-size': Number(font.size) > 0 && inPx(Math.max(2 * Number(font.size), LEAST_LETTERS)),
    'font-weight': Number(font.bold) > 0 && '600',
  }
  for (const edge of EDGES) look[`border-${edge}`] = lineOf(borders[edge])
  return Object.entries(look).flatMap(([name, value]) => (value ? `${name}:${value}` : [])).join(';')
}
