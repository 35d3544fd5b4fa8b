import { p } from '@/common/p'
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

/** A new list keeps what was entered before. */
export const withEntered = (items: readonly CapacityItem[], before: readonly Batch[]) => items.map((item): Batch => {
  const { value = '', unit, isTicked = false } = before.find(({ id }) => String(id) === String(item.id)) ?? {}
  return { ...item, value, unit: unit || item.unit, isTicked }
})

/** A number that was typed into a cell of its own counts for the batch that this cell stands for. */
export function withTyped(batches: readonly Batch[], item: CapacityItem, text: string): Batch[] {
  const isSame = ({ id }: Batch) => String(id) === String(item.id)
  const before = batches.find(isSame)
  const value = Number.isNaN(Number(text)) ? before?.value : Number(text)
  return [{ ...item, unit: before?.unit || item.unit, value, isTicked: true }, ...batches.filter(batch => !isSame(batch))]
}

const MOST_HELP = 200

/** Why a batch can't be as large as was typed; nothing when it can. */
export function tooLarge({ value, max_capacity, capacity_desc }: CapacityItem) {
  const most = Number(max_capacity)
  if (!most || !(Number(value) > most)) return undefined
  const help = p.getPureTextFromHtml(capacity_desc) || `容量不能超过${most}`
  return help.length > MOST_HELP ? `${help.slice(0, MOST_HELP)}...` : help
}
