/** Rows that haven't changed since they were asked for last stay the same objects: whoever has ticked or opened one goes on with it. */
export function sameRows<Row>(known: readonly Row[], rows: readonly Row[]): Row[] {
  if (!known.length) return [...rows]
  const before = new Map(known.map(row => [JSON.stringify(row), row]))
  return rows.map(row => before.get(JSON.stringify(row)) ?? row)
}
