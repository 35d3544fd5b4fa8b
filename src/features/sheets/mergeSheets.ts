import { removeHTMLTags } from '@/common/format'
import { isSame, merge } from '@/common/merge'
import { inOrder, type Cell, type CellValue, type CellValues } from './cell'

interface Sheet {
  key: string
  cells: Record<string, Cell>
}
/** By the keys of its sheets, and in each by cell. */
type Book = Partial<Record<string, CellValues>>
type Versions<T> = Record<'began' | 'sent' | 'mine' | 'now', T>

/** What a cell holds. Cells of which only one can be ticked are a single entry, which tells where the tick stands. */
interface Entry extends Versions<CellValue | undefined> {
  sheet: Sheet
  cell: Cell
  group: Cell[]
}

function entriesIn(sheet: Sheet, { began, sent, mine, now }: Versions<Book>) {
  const all = Object.values(sheet.cells)
  return all.flatMap((cell): Entry[] => {
    const group = cell.radioName ? all.filter(({ radioName }) => radioName === cell.radioName) : [cell]
    if (group[0] !== cell) return []
    const valueIn = ({ [sheet.key]: values = {} }: Book) =>
      (cell.radioName ? group.find(({ position }) => values[position])?.position : values[cell.position])
    return [{ sheet, cell, group, began: valueIn(began), sent: valueIn(sent), mine: valueIn(mine), now: valueIn(now) }]
  })
}

const placeOf = (sheet: string, position: string) => `${sheet} ${position}`

/** What a cell sets in others. */
const linksOf = ({ link, links }: Cell) => [link ?? links].flat().flatMap(link => [link, link.onchange_field ?? []].flat())

/** Adds the place of a cell, and those of all that follows from it, also by way of others. */
function addWithFollowing(places: Set<string>, sheets: readonly Sheet[], sheet: string, position: string) {
  const place = placeOf(sheet, position)
  if (places.has(place)) return
  places.add(place)
  const cell = sheets.find(({ key }) => key === sheet)?.cells[position]
  for (const { field, parent = sheet } of cell ? linksOf(cell) : []) addWithFollowing(places, sheets, parent, field)
}

/** A cell is called like the text before it. */
function nameOf({ sheet, cell }: Entry) {
  const all = Object.values(sheet.cells)
  const texts = all.slice(0, all.indexOf(cell)).filter(({ kind, start }) => kind === 'fixed' && start)
  return removeHTMLTags(texts.at(-1)?.start ?? cell.position)
}

function textOf({ sheet, cell }: Entry, value: CellValue = '') {
  const all = Object.values(sheet.cells)
  // What a tick means stands behind it.
  if (cell.radioName) return removeHTMLTags(value && all[all.findIndex(({ position }) => position === value) + 1]?.start)
  if (typeof value === 'boolean') return value ? '√' : ''
  if (typeof value === 'object') return '照片'
  const option = cell.kind === 'option' && cell.options.find(({ id }) => String(id) === String(value))
  return option ? option.name : cell.kind === 'richText' ? removeHTMLTags(value) : String(value)
}

/** What both have filled in, row by row, as they read it. */
function toRead(entries: readonly Entry[]) {
  const named = entries.map(entry => ({ entry, label: nameOf(entry) }))
  const textsIn = (row: string, whose: 'mine' | 'now') =>
    [...new Set(named.flatMap(({ entry, label }) => (label === row ? textOf(entry, entry[whose]) : [])))].join('，')
  return [...new Set(named.map(({ label }) => label))]
    .map(label => ({ label, mine: textsIn(label, 'mine'), now: textsIn(label, 'now') }))
}

/**
 * Whether the user and somebody else have changed the same cells, each in another way. What the user has sent may have
 * arrived without an answer.
 */
function isContested(entries: readonly Entry[]) {
  const isUntouched = entries.every(({ began, sent, mine }) => isSame(sent, began) && isSame(mine, began))
  const isOwn = (['began', 'sent', 'mine'] as const).some(own => entries.every(entry => isSame(entry[own], entry.now)))
  return !isUntouched && !isOwn
}

/** The figures and the verdict of an inspection are about each other, and count as one; any other cell stands alone. */
function lineOf(entry: Entry, entries: readonly Entry[]) {
  const { sheet, cell: { event, links } } = entry
  if (event !== 'inspectRecord') return [entry]
  const fields = inOrder(links).slice(1, 3).map(({ field }) => field)
  return [entry, ...entries.filter(other => other.sheet === sheet && fields.includes(other.cell.position))]
}

/**
 * What holds where others have changed the same record. All that follows from what both have filled in counts as filled in
 * by both, too.
 */
export function mergeSheets(sheets: readonly Sheet[], books: Versions<Book>, winner: 'mine' | 'now' = 'mine') {
  const entries = sheets.flatMap(sheet => entriesIn(sheet, books))
  const contested = new Set<string>()
  for (const entry of entries.filter(({ cell }) => linksOf(cell).length)) {
    if (isContested(lineOf(entry, entries))) addWithFollowing(contested, sheets, entry.sheet.key, entry.cell.position)
  }

  const merged: Book = { ...books.mine }
  for (const { key } of sheets) merged[key] = {}
  const clashing = entries.filter(entry => {
    const { sheet: { key }, cell, group, mine, now } = entry
    const goesWhole = contested.has(placeOf(key, cell.position)) && !isSame(mine, now)
    const result = goesWhole ? { merged: entry[winner], clashes: [entry] } : merge(entry, winner)
    for (const { position, radioName } of group) {
      const value = radioName ? result.merged === position : result.merged
      if (value !== undefined) merged[key]![position] = value
    }
    return result.clashes.length
  })
  return { merged, clashes: toRead(clashing) }
}
