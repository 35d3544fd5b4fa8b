export interface Sight {
  first: number
  /** The row after the last one in sight. */
  end: number
  /** The room of the rows above and below. */
  before: number
  after: number
}

/** Rather too much: what is drawn for nothing holds up the first rows. */
const FIRST_GUESS = 200

/** Which of `count` rows lie between `from` and `to`. A row whose height isn't known yet counts like the first one. */
export function rowsInSight(heights: readonly number[], count: number, from: number, to: number): Sight {
  const heightOf = (index: number) => heights[index] ?? heights[0] ?? FIRST_GUESS
  let first = 0
  let before = 0
  while (first < count && before + heightOf(first) <= from) before += heightOf(first++)

  let end = first
  let bottom = before
  while (end < count && bottom < to) bottom += heightOf(end++)

  let after = 0
  for (let index = end; index < count; index++) after += heightOf(index)
  return { first, end, before, after }
}
