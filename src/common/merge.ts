import { isRecord } from './format'

/** The same value, list or record at different times. */
interface Versions<T> {
  /** What the user began with. */
  began: T | undefined
  /** What the form has made of that by itself, such as a default: none of it is the user's change. */
  found?: T
  /** What they have sent already, while nobody knows whether it has arrived. */
  sent?: T
  mine: T
  /** What is stored by now. */
  now: T
}

/** One and the same thing that the user and somebody else have changed, each in another way. */
export type Clash = Versions<unknown>

type Fields = Record<string, unknown>

const isNothing = (value: unknown) => value === undefined || value === null || value === '' || (Array.isArray(value) && !value.length)

/** A price may come back with cents, minutes with seconds and a day as its midnight. */
const plain = (text: string) => text.trim()
  .replace(/^(-?\d+)(?:\.0+|(\.\d*?)0+)$/, '$1$2')
  .replace(/^(\d{4}-\d\d-\d\d)T/, '$1 ')
  .replace(/^((?:\d{4}-\d\d-\d\d )?\d\d:\d\d):00$/, '$1')
  .replace(/^(\d{4}-\d\d-\d\d) 00:00$/, '$1')

/** 300, "300" and "300.00" are the same, and so are nothing, an empty text and an empty list. */
const contentOf = (value: unknown) => JSON.stringify(value, (_, part: unknown) => {
  if (isNothing(part)) return undefined
  if (isRecord(part)) return Object.fromEntries(Object.entries(part).sort(([one], [other]) => (one < other ? -1 : 1)))
  return typeof part === 'object' ? part : plain(String(part))
}) ?? ''
export const isSame = (one: unknown, other: unknown) => one === other || contentOf(one) === contentOf(other)

const idOf = (value: unknown) => (isRecord(value) ? value.id ?? value.ID ?? value.key ?? value.signed_id : undefined) || undefined

type Rows = Map<string, unknown>

/** Rows are known by their ids; whatever has none by what it says. */
function keyed(list: unknown) {
  const rows: Rows = new Map()
  for (const row of Array.isArray(list) ? list : []) {
    let key = idOf(row) ? `#${String(idOf(row))}` : contentOf(row)
    while (rows.has(key)) key += '+'
    rows.set(key, row)
  }
  return rows
}

/**
 * Whether each row stands where it began, changed or not: nobody has added, deleted or moved one. Then those without ids
 * are known by their place, and go as a whole: another name may mean somebody else.
 */
function haveStayed(lists: Required<Versions<unknown>>): lists is Record<keyof Versions<unknown>, unknown[]> {
  const { began } = lists
  if (!Array.isArray(began) || !began.every(row => isRecord(row) && !idOf(row))) return false
  const before = began.map(contentOf)
  return Object.values(lists).every(list => Array.isArray(list) && list.length === before.length
    && list.map(contentOf).every((row, place) => row === before[place] || !before.includes(row)))
}

/** Writes into a form what holds by now. Whoever has got a part of it, such as the editor of a page, goes on with that. */
export function writeInto(form: object, merged: object) {
  const [fields, holding] = [form as Fields, merged as Fields]
  for (const name of Object.keys({ ...fields, ...holding })) {
    const [part, value] = [fields[name], holding[name]]
    if (isRecord(part) && isRecord(value)) writeInto(part, value)
    else if (!isSame(part, value)) fields[name] = value
  }
}

/** All of both, in the order of the first; what only the second has follows what stands before it there. */
function joined(first: Iterable<string>, second: Iterable<string>) {
  const keys = [...first]
  let place = 0
  for (const key of second) {
    if (!keys.includes(key)) keys.splice(place, 0, key)
    place = keys.indexOf(key) + 1
  }
  return keys
}

/**
 * What holds when the user has changed something while others may have done so too: everybody's changes. Only where both
 * have changed one and the same thing, which `clashes` lists, it is the `winner`'s. What the user hasn't touched stays
 * the same object.
 */
export function merge<T>(versions: Versions<T>, winner: 'mine' | 'now' = 'mine') {
  const clashes: Clash[] = []

  function mergeValue({ began, found = began, sent = began, mine, now }: Versions<unknown>, isWhole = false): unknown {
    if ([began, sent, mine].some(own => isSame(own, now))) return mine
    if ([mine, sent].every(own => isSame(own, began) || isSame(own, found))) return now
    const isList = Array.isArray(mine) || Array.isArray(now)
    if (isList && [mine, now].every(value => Array.isArray(value) || isNothing(value))) return mergeRows({ began, found, sent, mine, now })
    // Another id is another choice, which goes as a whole.
    const isOther = isWhole || !isSame(idOf(mine), idOf(now))
    if (!isOther && isRecord(mine) && isRecord(now)) return mergeFields(mine, now, [began, found, sent])
    clashes.push({ began, mine, now })
    return winner === 'mine' ? mine : now
  }

  function mergeFields(mine: Fields, now: Fields, earlier: unknown[]) {
    const [began, found, sent] = earlier.map(value => (isRecord(value) ? value : {})) as [Fields, Fields, Fields]
    const names = new Set([...Object.keys(mine), ...Object.keys(now)])
    return Object.fromEntries([...names].map(name => [
      name, mergeValue({ began: began[name], found: found[name], sent: sent[name], mine: mine[name], now: now[name] }),
    ]))
  }

  function mergeRows(lists: Required<Versions<unknown>>) {
    if (haveStayed(lists)) {
      const { began, found, sent, mine, now } = lists
      return mine.map((own, place) =>
        mergeValue({ began: began[place], found: found[place], sent: sent[place], mine: own, now: now[place] }, true))
    }
    const [began, found, sent, mine, now] =
      [lists.began, lists.found, lists.sent, lists.mine, lists.now].map(keyed) as [Rows, Rows, Rows, Rows, Rows]
    const orderOf = (rows: Rows, others: Rows) => [...rows.keys()].filter(key => others.has(key)).join()
    const isMoved = orderOf(mine, began) !== orderOf(began, mine)
    const keys = isMoved ? joined(mine.keys(), now.keys()) : joined(now.keys(), mine.keys())
    return keys.flatMap(key => {
      const before = began.get(key) ?? sent.get(key)
      // The user has taken it away, or somebody else has added it.
      if (!mine.has(key)) return before === undefined ? [now.get(key)] : []
      const own = mine.get(key)
      if (before === undefined) return [own]
      if (now.has(key)) return [mergeValue({ began: before, found: found.get(key), sent: sent.get(key), mine: own, now: now.get(key) })]
      // The user has added it, or taken it away and given it back.
      if (!began.has(key) || !sent.has(key)) return [own]
      if (isSame(own, before)) return []
      clashes.push({ began: before, mine: own, now: undefined })
      // It is gone, and can only be added anew.
      return winner === 'mine' ? [{ ...own as Fields, id: undefined }] : []
    })
  }

  return { merged: mergeValue(versions) as T, clashes }
}

/**
 * The same for what is sent whole, such as a list of choices, and may be sent again and again without showing what others
 * have changed meanwhile. What was sent last may have arrived, though its answer was lost.
 */
export function mergeSince<T>(began: T) {
  let [held, sent, stored] = [began, began, began]
  return (mine: T, now: T) => {
    const own = merge({ began: held, mine, now: sent }).merged
    const { merged } = merge({ began: stored, sent, mine: own, now });
    [held, sent, stored] = [mine, merged, now]
    return merged
  }
}
