import { givenNumber, type Id, type Numeric } from '@/common/answers'
import { inOrder, rowOf, sharesOf, type Cell } from './cell'

interface SampleSettings {
  min_value?: Numeric | null
  max_value?: Numeric | null
  /** One sample for so many; also a fraction such as "1/10". */
  avg_spot_check?: Numeric | null
}

interface SampleRange {
  min?: Numeric | null
  max?: Numeric | null
  min_sample_number?: Numeric | null
}

/** A kind of batch that is sampled, with how many of it there are. */
export interface CapacityItem extends SampleSettings {
  id: Id
  name?: string
  unit?: string
  value?: Numeric | null
  max_capacity?: Numeric | null
  /** HTML */
  capacity_desc?: string
  /** 1: it is named, but asks for no samples. */
  is_not_calculate?: Numeric | null
  /** 0: at least `min_value`, else what the range of its size says. */
  sample_type?: Numeric | null
  sample_number_range?: SampleRange[]
  /** What holds for single rows, by the key of their sheet. */
  batch?: unknown
  is_unset_use_default_setting?: Numeric | null
}

export interface SamplingResult {
  value: Numeric
  onchange_field: string
}

const numberOf = (value: unknown) => Number(value) || 0
const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

function divisorOf(text: unknown) {
  const [part, whole] = String(text ?? '').split('/')
  return whole === undefined ? numberOf(part) : numberOf(part) / numberOf(whole)
}

function leastSamples({ sample_type, min_value, sample_number_range = [], value }: CapacityItem) {
  if (!numberOf(sample_type)) return numberOf(min_value)
  const size = numberOf(value)
  const range = sample_number_range.find(({ min, max }) =>
    size >= (givenNumber(min) ?? -Infinity) && size <= (givenNumber(max) ?? Infinity))
  return numberOf(range?.min_sample_number)
}

const recordsOf = ({ batch }: CapacityItem, sheet: string) => {
  const rows = isRecord(batch) && Object.hasOwn(batch, sheet) ? batch[sheet] : undefined
  return isRecord(rows) ? rows : {}
}

/** What one item asks of a cell; nothing when it doesn't concern the cell's row. */
function samplesOf(item: CapacityItem, sheet: string, row: number) {
  const records = recordsOf(item, sheet)
  const hasRecords = Object.values(records).some(isRecord)
  const own = isRecord(records[row]) ? records[row] as SampleSettings : undefined
  if (hasRecords && !own && numberOf(item.is_unset_use_default_setting) !== 1) return undefined

  const size = numberOf(item.value)
  const least = own ? numberOf(own.min_value) : leastSamples(item)
  const { max_value, avg_spot_check } = own ?? item
  const share = sharesOf(size, divisorOf(avg_spot_check))
  const count = numberOf(item.sample_type) === 1 && !hasRecords
    ? Math.min(Math.floor(size), least)
    : size < least ? size : Math.max(Number.isFinite(share) ? share : 0, least)
  return { least, most: numberOf(max_value), count, usualLeast: numberOf(item.min_value) }
}

/** How many samples each linked cell asks for, by the key of its sheet: a number, or "全" for every piece. */
export function calculateInspectionCellData(
  { links }: Pick<Cell, 'links'>, items: readonly CapacityItem[],
): Record<string, SamplingResult[]> {
  const type = items.map(({ sample_type }) => numberOf(sample_type)).find(Boolean) ?? 0
  const sheets = new Set(links.map(({ parent }) => parent ?? ''))
  return Object.fromEntries([...sheets].flatMap(sheet => {
    const fields = inOrder(links).filter(({ parent }) => (parent ?? '') === sheet).map(({ field }) => field)
    const results = fields.flatMap((field, index) => {
      const value = samplesFor(items, sheet, rowOf(field), type, index < fields.length / 2)
      return value === undefined ? [] : [{ value, onchange_field: field }]
    })
    return results.length ? [[sheet, results]] : []
  }))
}

/** What waits for other sheets once a cell was measured: its own results are new, those of other cells stay. */
export function withResults(
  waiting: Partial<Record<string, SamplingResult[]>>, { links }: Pick<Cell, 'links'>, results: Record<string, SamplingResult[]>,
) {
  const isOwn = (sheet: string, { onchange_field }: SamplingResult) =>
    links.some(({ parent = '', field }) => parent === sheet && field === onchange_field)
  const next = { ...results }
  for (const [sheet, before = []] of Object.entries(waiting)) {
    const others = before.filter(result => !isOwn(sheet, result))
    if (others.length) next[sheet] = [...others, ...results[sheet] ?? []]
  }
  return next
}

/** Only the first half of a sheet's linked cells may say "全"; the others always count. */
function samplesFor(items: readonly CapacityItem[], sheet: string, row: number, type: number, mayBeAll: boolean) {
  const asked = items.map(item => samplesOf(item, sheet, row)).filter(samples => samples !== undefined)
  const sum = (name: keyof (typeof asked)[number]) => asked.reduce((total, samples) => total + samples[name], 0)
  const [least, most, count] = [sum('least'), sum('most'), sum('count')]
  if (!least && !most && !count) return undefined
  const samples = Math.min(count, most)
  const isAll = mayBeAll && count <= most && (type === 1 ? samples < sum('usualLeast') : samples <= least)
  return isAll ? '全' : samples
}
