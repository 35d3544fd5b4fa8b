import { createHash } from 'node:crypto'
import type { Fields } from './params'

const SIGNING_TEXT = process.env.VITE_SIGNING_TEXT ?? 'LOCALSTANDINXX'

const md5 = (text: string) => createHash('md5').update(text, 'utf8').digest('hex')

/** Covers every text, number and truth value except empty texts. */
export function signature(fields: Fields) {
  const digests = Object.keys(fields)
    .filter(name => name !== 'sign' && fields[name] !== '' && ['string', 'number', 'boolean'].includes(typeof fields[name]))
    .sort()
    .map(name => `${encodeURIComponent(name)}=${md5(`${name}_${fields[name]}`)}`)
  return md5(SIGNING_TEXT + digests.join('&') + SIGNING_TEXT)
}

/**
 * A query or form holds its lists and records as JSON texts. The signature leaves them out, and only this tells them
 * from the same text typed by a person: so each such field is read both ways until the signature fits.
 */
export function readings(fields: Fields) {
  const start = [fields]
  return Object.keys(fields).reduce((all, name) => {
    const value = readStructure(fields[name])
    return value === undefined ? all : [...all, ...all.map(reading => ({ ...reading, [name]: value }))]
  }, start)
}

function readStructure(text: unknown): object | null | undefined {
  try {
    const value = JSON.parse(String(text))
    return typeof value === 'object' ? value : undefined
  } catch {
    return undefined
  }
}
