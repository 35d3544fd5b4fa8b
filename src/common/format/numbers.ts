/** The server sends some amounts as texts with commas between the thousands. */
export const withoutCommas = (value: unknown) => String(value).replace(/,(?=\d{3}(\D|$))/g, '')

/** The number at the start of a text such as "12.5kg"; 0 when there is none. */
export const toNumber = (value: unknown) => Number.parseFloat(withoutCommas(value)) || 0

/**
 * An amount as whole cents. Rounds the number that people read: 1.005 is 1.01, although its binary form lies below.
 * Fifteen digits are what a sum of fractions keeps reliably.
 */
export function toCents(amount: number) {
  const [digits, exponent = 0] = String(Number(Math.abs(amount).toPrecision(15))).split('e')
  return Math.sign(amount) * Math.round(Number(`${digits}e${Number(exponent) + 2}`)) || 0
}

/** What can't be read as an amount is shown as it came: a 0 would be taken for one. */
export function formatMoney(amount: unknown) {
  const text = withoutCommas(amount ?? '').trim()
  if (text && Number.isFinite(Number(text))) return (toCents(Number(text)) / 100).toLocaleString('en-US')
  return typeof amount === 'string' ? amount : ''
}

/** The parts of amounts that can't be read at a glance, the first digits, then three each. Years are none. */
export const inThrees = (text: string) =>
  withoutCommas(text).replace(/(^|[^\d.,])(\d{4,})(?![\d年:-])/g, (_, before: string, digits: string) => before + digits.replace(/\B(?=(\d{3})+$)/g, '\0')).split('\0')

/** What has a currency or is called money; other figures are numbers of people and things. */
export const isMoney = (label: string, text: unknown) => /^￥|元$/.test(String(text)) || /(费用|工资|单价|总价|[日月]补)$|金额/.test(label)

/** The sum of a field over all records, rounded to the cent. */
export const arrGetTotal = <K extends string>(list: readonly { [field in K]?: unknown }[] | null | undefined, key: K) =>
  toCents((list ?? []).map(record => toNumber(record[key])).reduce((sum, value) => sum + value, 0)) / 100
