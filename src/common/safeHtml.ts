import DOMPurify from 'dompurify'
import { getImg } from './pictures'

const rules = {
  USE_PROFILES: { html: true },
  // Web addresses, and paths on the server.
  ALLOWED_URI_REGEXP: /^(https?:|(?![a-z][a-z\d+.-]*:))/i,
  FORBID_TAGS: ['form', 'style'],
  // The app's own styles and elements answer to these names.
  FORBID_ATTR: ['class', 'id', 'srcset'],
}

DOMPurify.addHook('afterSanitizeAttributes', element => {
  for (const name of ['src', 'href']) {
    const address = element.getAttribute(name)
    // The text's own headings have lost their names.
    if (address?.startsWith('#')) element.removeAttribute(name)
    else if (address) element.setAttribute(name, onServer(address))
  }
})

/** A text may write a path of the server with or without its first slash. */
function onServer(address: string) {
  if (address.startsWith('//')) return `https:${address}`
  return getImg(/^([a-z]+:|\/)/i.test(address) ? address : `/${address}`)
}

/** HTML from outside without anything that runs, disguises itself as the app or leads elsewhere than to the web. */
export const safeHtml = (html: string) => DOMPurify.sanitize(html, rules)
