import { storage } from '@/kit/storage'

type Fields = Record<string, unknown>

export const isRecord = (value: unknown): value is Fields => Object.prototype.toString.call(value) === '[object Object]'

/** A copy by way of JSON: functions and empty fields are dropped, dates become texts. */
export const copy = <T>(value: T): T => JSON.parse(JSON.stringify(value))

function twinOf(original: unknown): unknown {
  if (original instanceof Date) return new Date(original)
  if (original instanceof RegExp) return new RegExp(original)
  return Array.isArray(original) ? [] : isRecord(original) ? {} : original
}

/** A copy at any depth. What is met twice, even within itself, is copied once. */
export function deepClone<T>(value: T): T {
  const copies = new Map<unknown, unknown>()

  const clone = (original: unknown): unknown => {
    if (copies.has(original)) return copies.get(original)
    const twin = twinOf(original)
    copies.set(original, twin)
    if (Array.isArray(original) || isRecord(original)) {
      for (const [name, field] of Object.entries(original)) (twin as Fields)[name] = clone(field)
    }
    return twin
  }
  return clone(value) as T
}

export function removeKeysFromObject<T extends object, K extends keyof T>(record: T, keys: K | readonly K[]) {
  const removed = [keys].flat() as PropertyKey[]
  return Object.fromEntries(Object.entries(record).filter(([name]) => !removed.includes(name))) as Omit<T, K>
}

/** Private-use characters as the text `\uXXXX`: the special signs of construction forms don't survive the way otherwise. */
export const escapePUAChar = (text?: string | null) =>
  (text ?? '').replace(/[\uE000-\uF8FF]/g, sign => `\\u${sign.charCodeAt(0).toString(16).toUpperCase()}`)

/** `escapePUAChar` for every text within lists and records. */
export function deepEscapePUA<T>(value: T): T
export function deepEscapePUA(value: unknown): unknown {
  if (typeof value === 'string') return escapePUAChar(value)
  if (Array.isArray(value)) return value.map(item => deepEscapePUA(item))
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, deepEscapePUA(field)]))
}

/** The value itself when a record has it, else the first record's. */
export function getValueByList<V, K extends string = 'id'>(
  list: readonly { [field in K]?: V }[] | null | undefined,
  value: unknown,
  key = 'id' as K,
): V | '' {
  const record = list?.find(candidate => candidate[key] === value) ?? list?.[0]
  return record?.[key] ?? ''
}

/** The project that was chosen last, while the list still has it. */
export const getCachedProjectId = <V>(projects: readonly { id?: V }[] | null | undefined) =>
  getValueByList(projects, storage.get('cardProjectId'))
