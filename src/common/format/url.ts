const joined = (record: object, asText: (value: unknown) => string) =>
  Object.entries(record).map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(asText(value))}`).join('&')

/** A record as the query of an address; lists and records within it travel as JSON, empty values as nothing. */
export function objtourl(record?: unknown) {
  if (typeof record !== 'object' || !record || Array.isArray(record)) return ''
  return joined(record, value => (typeof value === 'object' && value ? JSON.stringify(value) : String(value ?? '')))
}

/** A record of plain values, such as ids, as the query of an address. */
export const objToUrlParams = (record: object) => joined(record, String)
