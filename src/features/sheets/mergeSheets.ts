import { isSame, merge } from '@/common/merge'
import { askWhoseHolds } from '@/common/othersChanges'
import type { Cell, CellValues } from './cell'
import { rowNameOf } from './workbook'

interface Sheet {
  key: string
  cells: Record<string, Cell>
}
/** By the keys of its sheets, and in each by cell. */
type Book = Partial<Record<string, CellValues>>

/** Ticks of which only one holds are one value: which of them it is. */
const valueName = ({ position, radioName }: Cell) => (radioName ? `one of ${radioName}` : position)
const withGroups = (sheets: readonly Sheet[], book: Book): Book => ({
  ...book,
  ...Object.fromEntries(sheets.map(({ key, cells }) => {
    const ticked = Object.values(cells).filter(({ position, radioName }) => radioName && book[key]?.[position])
    return [key, { ...book[key], ...Object.fromEntries(ticked.map(cell => [valueName(cell), cell.position])) }]
  })),
})

function textIn({ cells }: Sheet, { radioName }: Cell, value: unknown) {
  const all = Object.values(cells)
  // What a tick means stands behind it.
  if (radioName) return String(all[all.findIndex(({ position }) => position === value) + 1]?.start ?? '')
  return typeof value === 'boolean' ? (value ? '√' : '空') : typeof value === 'object' ? '照片' : String(value)
}

/** The cells that follow from one, and from those in turn: each by its sheet and position. */
function followers(sheets: readonly Sheet[], key: string, cell: Cell, found = new Map<string, [string, string]>()) {
  const links = [...cell.links, ...cell.link ? [cell.link] : []].flatMap(link => [link, link.onchange_field ?? []].flat())
  for (const { field, parent = key } of links) {
    const place = `${parent} ${field}`
    if (found.has(place)) continue
    found.set(place, [parent, field])
    const next = sheets.find(sheet => sheet.key === parent)?.cells[field]
    if (next) followers(sheets, parent, next, found)
  }
  return found
}

/**
 * What holds where others have changed the same record. Of a cell that both have filled in, all that follows from it goes
 * with the one that holds: figures and their verdict come from one and the same measurement.
 */
export async function mergeSheets(sheets: readonly Sheet[], given: Record<'began' | 'sent' | 'mine' | 'now', Book>) {
  const whole = (book: Book) => withGroups(sheets, book)
  const versions = { began: whole(given.began), sent: whole(given.sent), mine: whole(given.mine), now: whole(given.now) }
  const { began, mine, now } = versions
  const { merged, clashes } = merge(versions)
  const filledIn = sheets.flatMap(sheet => Object.values(sheet.cells).flatMap(cell => {
    const [before, own, other] = [began, mine, now].map(book => book[sheet.key]?.[valueName(cell)])
    return isSame(own, before) ? [] : [{ sheet, cell, before, own, other }]
  }))
  const fields = filledIn.map(({ sheet, cell, before, own }) => ({
    label: () => rowNameOf(cell, sheet.cells), value: () => own, began: before, textOf: (value: unknown) => textIn(sheet, cell, value),
  }))
  const holding = clashes.length && !await askWhoseHolds(clashes, fields) ? merge(versions, 'now').merged : merged

  for (const { sheet: { key, cells }, cell, before, own, other } of filledIn) {
    const name = valueName(cell)
    if (isSame(other, before) || isSame(other, own)) continue
    const winner = isSame(holding[key]![name], own) ? mine : now
    const group = Object.keys(cells).filter(position => cell.radioName && cells[position]!.radioName === cell.radioName)
    const following = [...followers(sheets, key, cell).values(), ...group.map(position => [key, position] as const)]
    for (const [sheet, field] of following) {
      const value = winner[sheet]?.[field]
      if (value !== undefined) holding[sheet]![field] = value
    }
  }
  for (const { key, cells } of sheets) for (const cell of Object.values(cells)) if (cell.radioName) delete holding[key]![valueName(cell)]
  return holding
}
