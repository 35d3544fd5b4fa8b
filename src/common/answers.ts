import { isNumbered } from './nothing'
import type { Answer } from './request'

/** The server writes nothing as `null`, as `''`, as `[]` or not at all. These settle what each of them means. */

/** The same id comes as a number here and as a text there. */
export type Id = number | string

/** An amount, count, flag or state that comes as a number here and as a text there. */
export type Numeric = number | string

/** The server calls it so or so. */
export const idOf = (row: unknown) => {
  const { ID, id } = (row ?? {}) as { ID?: Id; id?: Id }
  return ID ?? id
}

export interface Named {
  id: Id
  name: string
}

/** Which page of a list is asked for. */
export interface PageQuery {
  pagenum: number
  pagesize: number
}

/**
 * A list inside a record. `?? []` does for most, since `nothing.ts` leaves empty ones out; this one is for those whose name
 * stands elsewhere for a text.
 */
export const listIn = <Row>(list?: readonly Row[] | null): Row[] =>
  (Array.isArray(list) ? list : isNumbered(list) ? Object.values(list) as Row[] : [])

/** A missing list is an empty one. */
export const listOf = <Row>({ data }: { data?: Row[] | null }) => listIn(data)

/** A page of a list, with the count of all its rows where the server tells it. */
export const rowsOf = <Row>(answer: Answer<Row[] | null | undefined>) => ({ rows: listOf(answer), count: answer.count })

/** A page of a list where the server tells no count: behind a full one there may be another. */
export function pageOf<Row>(answer: Answer<Row[] | null | undefined>, pagesize: number) {
  const rows = listOf(answer)
  return { rows, count: answer.count ?? (rows.length < pagesize ? rows.length : Infinity) }
}

const isRecord = (data: unknown) => typeof data === 'object' && data !== null && !Array.isArray(data)

/** A missing record is a failed load. */
export function recordOf<T extends object>({ data }: Answer<T | null | undefined>): T {
  if (!isRecord(data)) throw new Error('服务器没有返回数据')
  return data!
}

/** One of a list, which somebody may have deleted meanwhile. */
export function rowWith<Row extends { id: Id } | { ID: Id }>(id: Id, rows: readonly Row[]): Row {
  const found = rows.find(row => String('id' in row ? row.id : row.ID) === String(id))
  if (!found) throw '记录不存在'
  return found
}

/** Some ids come as texts; those that are compared must be numbers. */
export const numbered = <Row extends { id: Id }>(rows: readonly Row[] | null | undefined) =>
  listIn(rows).map(row => ({ ...row, id: Number(row.id) }))

/** Whether there is anything: 0 is something. */
export const isGiven = <T>(value: T): value is NonNullable<T> => value !== undefined && value !== null && value !== ''

/** Nothing where the server names no number, which `Number` would take for 0. */
export function givenNumber(value: unknown) {
  const number = isGiven(value) ? Number(value) : NaN
  return Number.isNaN(number) ? undefined : number
}

/** Some flags come as texts, some as `true`, and one that isn't set also as an empty list or record. */
export const isSet = (flag: unknown) => Number(flag) === 1

/** Settings that nobody has made yet are a record without any. */
export const settingsOf = <T extends object>({ data }: Answer<T | null | undefined>): Partial<T> => (isRecord(data) ? data! : {})
