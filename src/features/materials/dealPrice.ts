import type { PriceForm } from './price'

/** A price as the older forms work it out, to the last digit; one of 0 is none. */
const given = (yuan: number) => (Number.isFinite(yuan) && yuan ? String(yuan) : '')

/** What follows from a field in which somebody has typed. */
export const followUp = ({ num, price, total }: PriceForm, field: 'num' | 'price' | 'total') =>
  (field === 'total' ? { price: given(Number(total) / Number(num)) } : { total: given(Number(num) * Number(price)) })

export const isAbove = (num: unknown, most: unknown) => Number(num) > Number(most)

export const isDealReady = ({ num, price, total }: PriceForm, most: unknown) =>
  Boolean(Number(num) && price && total) && !isAbove(num, most)
