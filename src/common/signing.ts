import md5 from 'blueimp-md5'
import { SIGNING_TEXT } from '@/config'

const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789'

function randomText(length: number) {
  const limit = 256 - (256 % LETTERS.length)
  let text = ''
  while (text.length < length) {
    // Bytes past the last whole alphabet would favour its first letters.
    for (const byte of crypto.getRandomValues(new Uint8Array(length))) {
      if (byte < limit && text.length < length) text += LETTERS[byte % LETTERS.length]
    }
  }
  return text
}

const isSigned = (value: unknown) => ['string', 'number', 'boolean'].includes(typeof value) && value !== ''

interface Signature {
  randstr: string
  timestamp: number
  platform: string
  sign: string
}

/** Adds the fields by which the server recognises a request of the app. */
export function HandleInterfaceParameters<T extends Record<string, unknown>>(params: T) {
  const signed: Record<string, unknown> = {
    ...params,
    randstr: randomText(10),
    timestamp: Math.floor(Date.now() / 1000),
    platform: 'app',
  }
  delete signed.sign
  const joined = Object.keys(signed)
    .filter(name => isSigned(signed[name]))
    .sort()
    .map(name => `${encodeURIComponent(name)}=${md5(`${name}_${signed[name]}`)}`)
    .join('&')
  return { ...signed, sign: md5(SIGNING_TEXT + joined + SIGNING_TEXT) } as T & Signature
}
