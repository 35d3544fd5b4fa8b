import type { Id, Numeric } from '@/common/answers'

/** Requests of the company's own flows and older ones are decided by different operations, so a batch holds one kind. */
export interface Tickable {
  ID?: Id
  id?: Id
  is_new?: Numeric
  /** What is listed together may be counted apart. */
  table?: string
  /** Never decided together with others. */
  isFixed?: boolean
}

/** Follows a flow that the company has set up. */
export const isNew = ({ is_new }: Tickable) => Boolean(Number(is_new))

export const canTick = (row: Tickable, [first]: readonly Tickable[]) => !row.isFixed && (!first || isNew(row) === isNew(first))

/** All of the kind that comes first; when they are ticked already, none. */
export function toggleAll<Row extends Tickable>(rows: readonly Row[], ticked: readonly Row[]) {
  const first = rows.find(row => !row.isFixed)
  const wanted = rows.filter(row => first && canTick(row, [first]))
  return wanted.every(row => ticked.includes(row)) ? [] : wanted
}
