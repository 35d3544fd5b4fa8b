import { shallowReactive, watch } from 'vue'
import type { Numeric } from '@/common/answers'
import { toNumber } from '@/common/format/numbers'
import { showToast } from '@/kit/feedback'
import { thisPage } from '@/kit/pages'

interface TableFieldsOptions<Row> {
  /** What tells a record from the others. */
  key: keyof Row
  /** The figure that can be typed. */
  field: keyof Row
  /** Why a text can't be saved. */
  faultIn?: (text: string) => string | undefined
  save: (row: Row, text: string) => Promise<unknown>
}

export type TableFields<Row> = ReturnType<typeof useTableFields<Row>>

/**
 * What is typed into a table, each figure saved by itself as soon as its `TableField` is left. It belongs to a record: the
 * list may come again meanwhile, and its rows may move or be out of sight. `list` is emptied when something else is asked
 * for; then only what the server has counts.
 */
export function useTableFields<Row>(list: () => unknown, { key, field, faultIn, save }: TableFieldsOptions<Row>) {
  /** What isn't saved, or not yet. */
  const typed = shallowReactive(new Map<unknown, string>())
  const underWay = shallowReactive(new Set<unknown>())
  /** What the server may have by now, though the list doesn't show it yet. */
  const sent = shallowReactive(new Map<unknown, string>())

  // Afterwards, since a field that goes with its list is only left by that.
  watch(list, now => {
    sent.clear()
    if (!now) for (const id of typed.keys()) if (!underWay.has(id)) typed.delete(id)
  }, { flush: 'post' })

  const isListed = (row: Row, text: string) =>
    !sent.has(row[key]) && !(text && faultIn?.(text)) && toNumber(text) === toNumber(row[field])

  return {
    textOf: (row: Row) => typed.get(row[key]) ?? sent.get(row[key]) ?? row[field] as Numeric | null | undefined,
    isUnderWay: (row: Row) => underWay.has(row[key]),
    isUnsaved: (row: Row) => typed.has(row[key]) && !isListed(row, typed.get(row[key])!),
    isSaved: (row: Row) => sent.has(row[key]) && !typed.has(row[key]),
    type: (row: Row, text: string) => { typed.set(row[key], text) },
    async leave(row: Row) {
      const id = row[key]
      const text = typed.get(id)
      if (text === undefined || underWay.has(id)) return
      if (isListed(row, text)) return typed.delete(id)
      const fault = faultIn?.(text)
      if (fault) return showToast(fault)
      const page = thisPage()
      underWay.add(id)
      // Whoever refused has told the user why; leaving the field again sends it again.
      const isSaved = await save(row, text).then(() => true, () => false)
      sent.set(id, text)
      if (isSaved) typed.delete(id)
      underWay.delete(id)
      page.hasSaved()
      page.isOutdated()
    },
  }
}
