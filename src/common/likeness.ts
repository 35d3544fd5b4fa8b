type Fields = Record<string, unknown>

const DATE = /^\d{4}-\d\d-\d\d/
/** No total is among them: the server may reckon it anew from rounded prices. */
const AMOUNT = /(money|salary|price|cost|[^c]count)$|^(num|count|rent)$/
const ADDED = /^(addtime|datesubmit|createtime|createdat)$/
/** A list of numbers can't be compared with one of records. */
function kindOf(value: unknown): string {
  if (Array.isArray(value)) return `list of ${kindOf(value[0])}`
  return value instanceof Object ? 'record' : 'plain'
}
const textOf = (value: unknown) => String(value ?? '').trim()

/** `StartDate` here is `start_date` there. */
const plainName = (name: string) => name.toLowerCase().replace(/_/g, '')

function isSameValue(one: unknown, other: unknown) {
  const [a, b] = [textOf(one), textOf(other)]
  // Prices come back rounded; a resident's ID number is too long to count with.
  if (a === b || (a.length < 16 && Math.abs(Number(a) - Number(b)) < 0.01)) return true
  if (!DATE.test(a) || !DATE.test(b)) return false
  // A day here is midnight there, and minutes come back with seconds.
  const length = Math.min(a.length, b.length)
  return a.replace('T', ' ').slice(0, length) === b.replace('T', ' ').slice(0, length)
}

export const holds = (stored: object, sent: object) => ['all', 'some'].includes(likeness(stored, sent) ?? '')

/** Both of one kind. */
function isLike(stored: unknown, sent: unknown) {
  if (Array.isArray(sent)) return areAlike(stored as unknown[], sent)
  return sent instanceof Object ? holds(stored as object, sent) : isSameValue(stored, sent)
}

/** Each in its own place or another: the server may keep them in an order of its own. */
function areAlike(stored: readonly unknown[], sent: readonly unknown[]) {
  const rest = [...stored]
  return stored.length === sent.length && sent.every(value => {
    const place = rest.findIndex(other => kindOf(other) === kindOf(value) && isLike(other, value))
    return place >= 0 && rest.splice(place, 1)
  })
}

/** What a user knows a stored record by: its amounts, and when it was added, or else the day that it is about. */
export function marksOf(stored: object) {
  const facts = Object.entries(stored).filter(([, value]) => kindOf(value) === 'plain' && textOf(value))
  const amounts = facts.filter(([name]) => AMOUNT.test(plainName(name)))
  const times = facts.filter(([, value]) => DATE.test(textOf(value)))
  const time = times.find(([name]) => ADDED.test(plainName(name))) ?? times[0]
  return [...amounts, ...(time ? [time] : [])].map(([, value]) => textOf(value).replace('T', ' ').slice(0, 16))
}

/**
 * Whether a stored record holds what was sent: `all` of it, or `some`, where the record doesn't show the rest; `most` where a
 * single thing differs, which the server may have written anew, but never an amount. Numbers and texts are alike, and nothing
 * is like an empty text.
 */
export function likeness(stored: object, sent: object): 'all' | 'some' | 'most' | undefined {
  const shown: Fields = Object.fromEntries(Object.entries(stored).map(([name, value]) => [plainName(name), value]))
  let [same, different, hidden] = [0, 0, 0]
  for (const [name, value] of Object.entries(sent)) {
    const there = shown[plainName(name)]
    if (there === undefined || kindOf(there) !== kindOf(value)) hidden += Number(kindOf(value) === 'plain' && textOf(value) !== '')
    else if (isLike(there, value)) same += Number(textOf(value) !== '')
    else if (AMOUNT.test(plainName(name)) && Number.isFinite(Number(there))) return undefined
    else different++
  }
  if (different) return different === 1 && same > 1 ? 'most' : undefined
  return same && !hidden ? 'all' : 'some'
}
