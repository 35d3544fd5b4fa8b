const LANDLINE = /^\d{3,4}-\d{5,9}$/
const MOBILE = /^(\+?0{0,2}86|D)?1(3\d|4[014-9]|5[0-35-9]|6[25-7]|7[0-8]|8\d|9[0-35-9])\d{8}$/

/** The server sends texts as numbers too, or not at all. */
const textOf = (value: unknown) => String(value ?? '')

export function isPhoneNumber(text: unknown) {
  const digits = textOf(text).replace(/\s/g, '')
  return LANDLINE.test(digits) || MOBILE.test(digits)
}

/** A number as `isPhoneNumber` knows it: address books part its digits anyhow, and office numbers from their area code not at all. */
export const phoneText = (text: string) =>
  text.replace(/[\s()（）-]/g, '').replace(/^(?:0|(?:\+|00)?860?)(10|2\d|[3-9]\d{2})(\d{7,8})$/, '0$1-$2')

/** A text without tags, with the signs that `&amp;` and its like stand for. */
const decoded = (text: string) =>
  new DOMParser().parseFromString(text.replace(/</g, '&lt;'), 'text/html').body.textContent.replace(/\u00a0/g, ' ')

/** Rich text as plain text that keeps its lines. */
export const getPureTextFromHtml = (html: unknown) => decoded(textOf(html)
  .replace(/<\/?br\b[^>]*>|<\/(p|div|li|h[1-6])>/gi, '\n')
  .replace(/<[^>]+>/g, '')
  .replace(/\n+/g, '\n'))
  .trim()

/** The text of HTML in one line. */
export const removeHTMLTags = (html: unknown) => getPureTextFromHtml(html).replace(/\n/g, ' ')
