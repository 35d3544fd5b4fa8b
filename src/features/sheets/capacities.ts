import { p } from '@/common/p'
import { plainNumber } from '@/kit/plainNumbers'
import type { CapacityItem } from './calculateInspectionCellData'

/** A kind of batch that can be inspected, with what was entered for it. */
export interface Batch extends CapacityItem {
  isTicked: boolean
}

export const isFilled = ({ value }: CapacityItem) => Boolean(Number(value))

/** What is written into the cell: a line for each kind of batch. */
export const capacityText = (items: readonly CapacityItem[]) => items
  .map(({ name, value, unit }) => `${name ? `${name}:` : ''}${value}${unit ?? ''}`)
  .join(';\n')

const isSame = (one: CapacityItem, other: CapacityItem) => String(one.id) === String(other.id)

/** Reads back what `capacityText` has written, if nobody has changed it since. */
function batchesIn(text: string, items: readonly CapacityItem[]): Batch[] {
  const lines = text.split(';\n')
  const found = items.flatMap(item => {
    const start = item.name ? `${item.name}:` : ''
    const [, value, unit] = lines.map(line => line.startsWith(start) && /^([\d.]+)(.*)$/.exec(line.slice(start.length))).find(Boolean) || []
    return value ? [{ ...item, value, unit, isTicked: true }] : []
  })
  return capacityText(found) === text ? found : []
}

/** A new list keeps what was entered before; of all others it begins with what the cell says. */
export function withEntered(items: readonly CapacityItem[], before: readonly Batch[], text: string) {
  const entered = [...before, ...batchesIn(text, items)]
  return items.map((item): Batch => {
    const { value = '', unit, isTicked = false } = entered.find(batch => isSame(batch, item)) ?? {}
    return { ...item, value, unit: unit ?? item.unit, isTicked }
  })
}

/** A number that was typed into a cell of its own counts for the batch that this cell stands for. */
export function withTyped(batches: readonly Batch[], item: CapacityItem, text: string): Batch[] {
  const before = batches.find(batch => isSame(batch, item))
  const number = Number(plainNumber(text))
  const value = Number.isNaN(number) ? before?.value : number
  return [{ ...item, unit: before?.unit || item.unit, value, isTicked: true }, ...batches.filter(batch => !isSame(batch, item))]
}

const MOST_HELP = 200

/** Why a batch can't be as large as was typed; nothing when it can. */
export function tooLarge({ value, max_capacity, capacity_desc }: CapacityItem) {
  const most = Number(max_capacity)
  if (!most || !(Number(value) > most)) return undefined
  const help = p.getPureTextFromHtml(capacity_desc) || `容量不能超过${most}`
  return help.length > MOST_HELP ? `${help.slice(0, MOST_HELP)}...` : help
}
