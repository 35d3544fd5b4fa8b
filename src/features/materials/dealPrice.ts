/** An amount out of what is left, with its prices as the older forms work them out: to the last digit. */
export interface DealForm {
  num: string
  price: string
  total: string
  isTotalTyped: boolean
}

export const beginDeal = (num = ''): DealForm => ({ num, price: '', total: '', isTotalTyped: false })

/** A price of 0 is none. */
const given = (yuan: number) => (Number.isFinite(yuan) && yuan ? String(yuan) : '')

/** What follows from a field in which somebody has typed. */
export const followUp = ({ num, price, total }: DealForm, field: 'num' | 'price' | 'total') =>
  (field === 'total' ? { price: given(Number(total) / Number(num)) } : { total: given(Number(num) * Number(price)) })

export const isAbove = (num: unknown, most: unknown) => Number(num) > Number(most)

export const isDealReady = ({ num, price, total }: DealForm, most: unknown) => Boolean(Number(num) && price && total) && !isAbove(num, most)
