import { p } from '@/common/p'
import type { CapacityItem } from './calculateInspectionCellData'

/** What is written into the cell: a line for each kind of batch. */
export const capacityText = (items: readonly CapacityItem[]) => items
  .map(({ name, value, unit }) => `${name ? `${name}:` : ''}${value}${unit ?? ''}`)
  .join(';\n')

const MOST_HELP = 200

/** Why a batch can't be as large as was typed; nothing when it can. */
export function tooLarge({ value, max_capacity, capacity_desc }: CapacityItem) {
  const most = Number(max_capacity)
  if (!most || !(Number(value) > most)) return undefined
  const help = p.getPureTextFromHtml(capacity_desc)
  return help.length > MOST_HELP ? `${help.slice(0, MOST_HELP)}...` : help
}
