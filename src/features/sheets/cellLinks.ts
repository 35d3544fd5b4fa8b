import type { Numeric } from '@/common/answers'
import { plainNumber } from '@/kit/plainNumbers'
import { inOrder, sharesOf, type Cell, type CellLink, type CellOption, type CellValue } from './cell'
import type { SamplingResult } from './calculateInspectionCellData'

/** A sheet that is being filled in. What one cell sets in others follows the rules below. */
export interface Sheet {
  /** By position. */
  cells: Readonly<Record<string, Cell | undefined>>
  get(cell: Cell): CellValue
  put(field: string, value: CellValue): void
}

const DIGITS = /\d+/g
const withCount = (text: string, count: unknown) => text.replace(DIGITS, String(count))
const isGiven = (text: string | number) => String(text).trim() !== ''
const numberOf = (text: string | number) => Number(plainNumber(String(text)))

/** How many samples a batch of this size needs. */
function samplesOf(text: string, { standard_value, min }: CellLink) {
  const [count, least] = [sharesOf(numberOf(text), Number(standard_value)), Number(min) || 0]
  return Number.isFinite(count) ? Math.max(count, least) : least
}

function changeCapacity(sheet: Sheet, cell: Cell, text: string) {
  if (!isGiven(text)) return
  const leftOut = leftOutIn(sheet)
  for (const link of cell.links) {
    const target = sheet.cells[link.field]
    if (leftOut.has(link.field) || isWanting(sheet, target)) continue
    const samples = samplesOf(text, link)
    sheet.put(link.field, samples)
    if (link.onchange_field) spotResult(sheet, target, samples)
  }
}

/** Another count, or size of the batch, mends nothing that was found wanting. */
function isWanting(sheet: Sheet, counting?: Cell) {
  const record = sheet.cells[counting?.link?.field ?? '']
  if (!record) return false
  const [checked, good = checked] = numbersIn(String(sheet.get(record)))
  const result = sheet.cells[inOrder(record.links)[2]?.field ?? '']
  return good !== checked || (result && sheet.get(result)) === FAILED
}

/** The cells of all lines that aren't inspected. */
const leftOutIn = (sheet: Sheet) => new Set(Object.values(sheet.cells).flatMap(cell =>
  (cell?.event === 'inspectRecord' && isLeftOut(String(sheet.get(cell))) ? cell.links.map(({ field }) => field) : [])))

/** Tells a cell a count, which it says in words of its own. */
function spotResult(sheet: Sheet, cell: Cell | undefined, text: string | number) {
  const count = numberOf(text)
  if (!cell?.link || !isGiven(text) || Number.isNaN(count) || isWanting(sheet, cell)) return
  const { field, value: wording } = cell.link
  if (!wording) {
    sheet.put(field, '')
    return
  }
  const target = sheet.cells[field]
  if (!target) return
  const sameWords = ({ name }: CellOption) => withCount(name, '') === withCount(String(wording), '')
  const words = target.options.find(sameWords)?.name ?? target.usual
  if (!words) return
  const result = withCount(words, count)
  sheet.put(field, result)
  inspectRecord(sheet, target, result)
}

const numbersIn = (text: string) => (text.match(/[\d０-９]+([.．。][\d０-９]+)?/g) ?? []).map(numberOf)

/** Spreads "20/19", twenty checked and nineteen of them good, over the cells for both numbers and the verdict. */
function inspectRecord(sheet: Sheet, cell: Cell, text: string, isPicked = false) {
  const fields = inOrder(cell.links).map(({ field }) => field)
  if (isLeftOut(text)) {
    for (const field of fields) sheet.put(field, '/')
    return
  }
  const [, forChecked, forVerdict] = fields
  const [checked, good] = numbersIn(text)
  if (isPicked) {
    const numbers = good === undefined ? ['', ''] : [checked!, good]
    const share = good === undefined ? 1 : good / checked!
    fields.forEach((field, index) => {
      const target = sheet.cells[field]
      const usual = field === forVerdict ? verdict(sheet, field, share) : target?.usual ?? ''
      if (!target?.isAlwaysAll) sheet.put(field, numbers[index] ?? usual)
    })
    return
  }
  if (checked === undefined) return
  if (forChecked) sheet.put(forChecked, checked)
  if (forVerdict && good !== undefined) sheet.put(forVerdict, verdict(sheet, forVerdict, good / checked))
}

const PASS_RATE = 95
const PASSED = '合格'
const FAILED = '不合格'
const isLeftOut = (text: string) => text === '/' || text === '／'
const isGood = (verdict: string) => verdict !== FAILED && !isLeftOut(verdict)

/** What a cell says of a good result. In a record that is opened again it begins with the last verdict, good or not. */
function usualVerdict({ usual = '', options = [] }: Partial<Cell> = {}) {
  return isGood(usual) ? usual : options.find(({ name }) => isGood(name))?.name ?? PASSED
}

const isRate = (text: string) => text.endsWith('%')
const rateOf = (share: number) => Math.min(100, Math.round(share * 1000) / 10)

function verdict(sheet: Sheet, field: string, share: number) {
  // Nothing was checked.
  if (!Number.isFinite(share)) return ''
  const rate = rateOf(share)
  const usual = usualVerdict(sheet.cells[field])
  if (rate < PASS_RATE) return FAILED
  return isRate(usual) ? `${rate}%` : usual
}

/** What a cell offers, with the count or the rate that other cells hold by now. */
export function optionsOf(sheet: Sheet, cell: Cell): CellOption[] {
  const { position, kind, options } = cell
  const others = Object.values(sheet.cells) as Cell[]
  const numbersOf = (one?: Cell) => (one ? numbersIn(String(sheet.get(one))) : [])

  const counting = others.find(({ link }) => link?.value && link.field === position)
  // One that says "全" holds no count, but what follows from it does.
  const [count] = [...numbersOf(counting), ...numbersOf(cell)]
  if (counting && count && kind === 'textOrChoice') return options.map(option => ({ ...option, name: withCount(option.name, count) }))

  const [checked, good] = numbersOf(others.find(({ event, links }) => event === 'inspectRecord' && inOrder(links)[2]?.field === position))
  const place = checked && good !== undefined ? options.findIndex(({ name }) => isRate(name)) : -1
  return options.map((option, index) => (index === place ? { ...option, name: `${rateOf(good! / checked!)}%` } : option))
}

function changeCheckbox(sheet: Sheet, cell: Cell, text: string) {
  if (text) for (const { field, value = '' } of cell.links) sheet.put(field, value)
}

export type Rule = (sheet: Sheet, cell: Cell, text: string) => void

/** The server names these rules. Anything else that it may name has no effect. */
const whileTyping: Record<string, Rule | undefined> = { changeCapacity, inspectRecord }
const onLeaving: Record<string, Rule | undefined> = { spotResult, changeCheckbox }
const run = (rules: typeof whileTyping): Rule => (sheet, cell, text) => {
  if (cell.isDriving && cell.event && Object.hasOwn(rules, cell.event)) rules[cell.event]!(sheet, cell, text)
}

export const followTyping = run(whileTyping)
export const followLeaving = run(onLeaving)

const tell = (sheet: Sheet, { field, value = '' }: CellLink, count: Numeric) =>
  sheet.put(field, withCount(String(value), count))

/** A witness record has fewer rules, and says counts in the words of the link itself. */
const inWitnessRecords: typeof whileTyping = {
  changeCapacity(sheet, { links }, text) {
    for (const link of links) {
      const samples = samplesOf(text, link)
      sheet.put(link.field, samples)
      if (link.onchange_field) tell(sheet, link.onchange_field, samples)
    }
  },
  spotResult(sheet, { link }, text) {
    const count = numberOf(text)
    if (link && !Number.isNaN(count)) tell(sheet, link, count)
  },
  changeInspectionBatch(sheet, { links }, text) {
    for (const { field } of links) sheet.put(field, text)
  },
  changeCheckbox,
}

export const followWitness: Rule = (sheet, cell, text) => { if (isGiven(text)) run(inWitnessRecords)(sheet, cell, text) }

export function followChoice(sheet: Sheet, cell: Cell, name: string) {
  if (cell.event === 'inspectRecord') inspectRecord(sheet, cell, name, true)
}

/** Only one of a group is ticked. */
export function tickRadio(sheet: Sheet, { position, radioName }: Cell, isTicked: boolean) {
  const others = Object.values(sheet.cells).filter(other => radioName && other!.radioName === radioName)
  for (const other of others) sheet.put(other!.position, false)
  sheet.put(position, isTicked)
}

/** Puts into a sheet how many samples its cells ask for. */
export function takeSamples(sheet: Sheet, results: readonly SamplingResult[]) {
  const leftOut = leftOutIn(sheet)
  for (const { value, onchange_field: field } of results) {
    const target = sheet.cells[field]
    if (leftOut.has(field) || isWanting(sheet, target)) continue
    sheet.put(field, target?.isAlwaysAll ? '全' : value)
    spotResult(sheet, target, value)
  }
}
