import type { WatermarkEntry } from './spec'

const CLOSING_MARKS = '，。！？；：、）》】」』,.!?;:)]}'

/** Breaks a text into rows that fit. A closing mark never begins a row: it takes the character before it along. */
export function wrapText({ text, maxLines = 0 }: WatermarkEntry, fits: (row: string) => boolean): string[] {
  const rows = text.split('\n').flatMap(piece => wrapPiece(piece, fits))
  if (!maxLines || rows.length <= maxLines) return rows
  return [...rows.slice(0, maxLines - 1), shorten(rows[maxLines - 1]!, fits)]
}

function wrapPiece(piece: string, fits: (row: string) => boolean) {
  const rows: string[] = []
  let row: string[] = []
  for (const character of piece) {
    if (!row.length || fits(row.join('') + character)) {
      row.push(character)
      continue
    }
    const last = row[row.length - 1]!
    const takesAlong = row.length > 1 && CLOSING_MARKS.includes(character) && fits(last + character)
    if (takesAlong) row.pop()
    rows.push(row.join(''))
    row = takesAlong ? [last, character] : [character]
  }
  if (row.length) rows.push(row.join(''))
  return rows
}

function shorten(row: string, fits: (row: string) => boolean) {
  const characters = Array.from(row)
  while (characters.length && !fits(`${characters.join('')}…`)) characters.pop()
  return `${characters.join('')}…`
}
