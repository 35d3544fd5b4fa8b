import type { Numeric } from '@/common/answers'

/** An amount with what one unit and all of it cost. One of the two is typed, the other follows. */
export interface PriceForm {
  num: string
  price: string
  total: string
  isTotalTyped: boolean
}

export const beginPrice = (num: Numeric = ''): PriceForm => ({ num: String(num), price: '', total: '', isTotalTyped: false })

/** Prices of materials are rounded by their exact binary value: 0.425 lies below, and becomes 0.42. `toCents` gives 43. */
export const toTwoDecimals = (amount: number) => Number(amount.toFixed(2))

/** What is left of an amount after these parts of it, to the gram of a ton. */
export const leftOf = (num: unknown, parts: readonly { num?: Numeric }[] | null = []) =>
  Number((parts ?? []).reduce((left, part) => left - Number(part.num), Number(num)).toFixed(6))

/** A price of 0 is none. */
const priced = (yuan: number) => (Number.isFinite(yuan) && toTwoDecimals(yuan)) || ''

/** What follows from the rest. */
export function reckon({ num, price, total, isTotalTyped }: PriceForm) {
  return isTotalTyped ? { price: priced(Number(total) / Number(num)) } : { total: priced(Number(num) * Number(price)) }
}

/** As it stands in the form, which may show a price typed before the rounded one that follows from it. What follows is a number. */
export const priceFields = ({ num, price, total, isTotalTyped }: PriceForm) =>
  (isTotalTyped ? { num, price: price && Number(price), total } : { num, price, total: total && Number(total) })
