import { inOrder, sharesOf, type Cell, type CellLink, type CellOption, type CellValue } from './cell'
import type { SamplingResult } from './calculateInspectionCellData'

/** A sheet that is being filled in. What one cell sets in others follows the rules below. */
export interface Sheet {
  /** By position. */
  cells: Readonly<Record<string, Cell | undefined>>
  put(field: string, value: CellValue): void
  /** Options that read differently since a count or a rate is known, by position. */
  options: Record<string, CellOption[] | undefined>
}

const DIGITS = /\d+/g
const withCount = (text: string, count: unknown) => text.replace(DIGITS, String(count))
const isGiven = (text: string | number) => String(text).trim() !== ''

/** How many samples a batch of this size needs. */
function samplesOf(text: string, { standard_value, min }: CellLink) {
  const [count, least] = [sharesOf(Number(text), Number(standard_value)), Number(min) || 0]
  return Number.isFinite(count) ? Math.max(count, least) : least
}

function changeCapacity(sheet: Sheet, cell: Cell, text: string) {
  if (!isGiven(text)) return
  for (const link of cell.links) {
    const samples = samplesOf(text, link)
    sheet.put(link.field, samples)
    if (link.onchange_field) spotResult(sheet, sheet.cells[link.field], samples)
  }
}

/** Tells a cell a count, which it says in words of its own. */
function spotResult(sheet: Sheet, cell: Cell | undefined, count: string | number) {
  if (!cell?.link || !isGiven(count) || Number.isNaN(Number(count))) return
  const { field, value: wording } = cell.link
  if (!wording) {
    sheet.put(field, '')
    return
  }
  const target = sheet.cells[field]
  if (!target) return
  const sameWords = ({ name }: CellOption) => withCount(name, '') === withCount(String(wording), '')
  const words = target.options.find(sameWords)?.name ?? target.usual
  if (Number(count) && target.kind === 'textOrChoice') {
    sheet.options[field] = target.options.map(option => ({ ...option, name: withCount(option.name, count) }))
  }
  if (!words) return
  const text = withCount(words, count)
  sheet.put(field, text)
  inspectRecord(sheet, target, text)
}

const numbersIn = (text: string) => (text.match(/\d+(\.\d+)?/g) ?? []).map(Number)

/** Spreads "20/19", twenty checked and nineteen of them good, over the cells for both numbers and the verdict. */
function inspectRecord(sheet: Sheet, cell: Cell, text: string, isPicked = false) {
  const fields = inOrder(cell.links).map(({ field }) => field)
  if (text === '/' || text === '／') {
    for (const field of fields) sheet.put(field, '/')
    return
  }
  const [, forChecked, forVerdict] = fields
  const [checked, good] = numbersIn(text)
  if (isPicked) {
    const numbers = good === undefined ? ['', ''] : [checked!, good]
    fields.forEach((field, index) => {
      const target = sheet.cells[field]
      const usual = field === forVerdict ? usualVerdict(target) : target?.usual ?? ''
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
const isGood = (verdict: string) => ![FAILED, '/', '／'].includes(verdict)

/** What a cell says of a good result. In a record that is opened again it begins with the last verdict, good or not. */
function usualVerdict({ usual = '', options = [] }: Partial<Cell> = {}) {
  return isGood(usual) ? usual : options.find(({ name }) => isGood(name))?.name ?? PASSED
}

function verdict(sheet: Sheet, field: string, share: number) {
  // Nothing was checked.
  if (!Number.isFinite(share)) return ''
  const rate = Math.min(100, Math.round(share * 1000) / 10)
  const { options = [] } = sheet.cells[field] ?? {}
  const usual = usualVerdict(sheet.cells[field])
  const isRate = (text: string) => text.endsWith('%')
  const place = options.findIndex(({ name }) => isRate(name))
  sheet.options[field] = options.map((option, index) => (index === place ? { ...option, name: `${rate}%` } : option))
  if (rate < PASS_RATE) return FAILED
  return isRate(usual) ? `${rate}%` : usual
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

const tell = (sheet: Sheet, { field, value = '' }: CellLink, count: string | number) =>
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
    if (link && !Number.isNaN(Number(text))) tell(sheet, link, text)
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
  for (const { value, onchange_field: field } of results) {
    const target = sheet.cells[field]
    sheet.put(field, target?.isAlwaysAll ? '全' : value)
    spotResult(sheet, target, value)
  }
}
