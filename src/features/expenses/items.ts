import { toCents, toNumber, today } from '@/common/format'
import type { ExpenseItem } from './expenses'

/** A row of a form; one of a loan brings more fields, which go back with it. */
export interface FormItem extends ExpenseItem {
  /** It goes again when the category takes no loans. */
  isOfLoan?: boolean
}

/** The one that is being typed, and its place among the others; -1 for a new one. */
export interface OpenItem {
  place: number
  item: FormItem
}

const fields = ['time', 'name', 'unit', 'num', 'price'] as const

export const totalOf = ({ num, price }: ExpenseItem) => (toCents(toNumber(num) * toNumber(price)) / 100).toFixed(2)

/** Today's date and the usual unit stand in for what a row doesn't say. */
export const completed = (item: FormItem, units: readonly string[]): FormItem => ({
  ...item,
  time: item.time?.slice(0, 10) || today(),
  unit: item.unit || units[0] || '',
  total: totalOf(item),
})

export const isComplete = (item: FormItem) => fields.every(field => (item[field] ?? '') !== '')

/** As the server takes them. */
export const itemsToSend = (items: readonly FormItem[]) => items.map(item => ({ ...item, total: totalOf(item), isOfLoan: undefined }))

/** What is missing among them; empty when nothing is. */
export const faultIn = (items: readonly FormItem[]) =>
  (!items.length ? '请添加费用明细' : items.every(isComplete) ? '' : '请确保明细每一项不为空')
