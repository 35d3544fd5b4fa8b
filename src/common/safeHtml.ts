import DOMPurify from 'dompurify'
import { getImg } from './pictures'

const rules = {
  USE_PROFILES: { html: true },
  // Web addresses, and paths on the server.
  ALLOWED_URI_REGEXP: /^(https?:|(?![a-z][a-z\d+.-]*:))/i,
  FORBID_TAGS: ['form', 'style'],
}

const reader = DOMPurify()
reader.addHook('afterSanitizeAttributes', element => {
  for (const name of ['src', 'href']) {
    const address = element.getAttribute(name)
    // The text's own headings have lost their names.
    if (address?.startsWith('#')) element.removeAttribute(name)
    else if (address) element.setAttribute(name, addressInText(address))
  }
})

/** A text may write a path of the server with or without its first slash. */
export function addressInText(address: string) {
  if (address.startsWith('//')) return `https:${address}`
  return getImg(/^([a-z]+:|\/)/i.test(address) ? address : `/${address}`)
}

/** HTML from outside without anything that runs, disguises itself as the app or leads elsewhere than to the web. */
export const safeHtml = (html: string) =>
  // The app's own styles and elements answer to these names.
  reader.sanitize(html, { ...rules, FORBID_ATTR: ['class', 'id', 'srcset'] })

/** Text from others to work on, in a document that shows and loads nothing. Its names and addresses are still as written. */
export const harmlessPage = (html: string) => DOMPurify.sanitize(html, { ...rules, RETURN_DOM: true }) as HTMLElement
