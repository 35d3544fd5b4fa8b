/** Requests of the company's own flows and older ones are decided by different operations, so a batch holds one kind. */
export interface Tickable {
  is_new?: number | string
}

const kindOf = (row?: Tickable) => row && Number(row.is_new || 0)

export const canTick = (row: Tickable, ticked: readonly Tickable[]) => !ticked.length || kindOf(row) === kindOf(ticked[0])

/** All of the kind that comes first; when they are ticked already, none. */
export function toggleAll<Row extends Tickable>(rows: readonly Row[], ticked: readonly Row[]) {
  const wanted = rows.filter(row => kindOf(row) === kindOf(rows[0]))
  return wanted.every(row => ticked.includes(row)) ? [] : wanted
}
