import { expect, it } from 'vitest'
import { rowsInSight } from './rowsInSight'

it.each([
  { name: 'the top', heights: [50], count: 100, from: -400, to: 120, sight: { first: 0, end: 3, before: 0, after: 4850 } },
  { name: 'the middle', heights: [50, 100], count: 100, from: 160, to: 260, sight: { first: 2, end: 5, before: 150, after: 4750 } },
  { name: 'the end', heights: [50], count: 4, from: 170, to: 900, sight: { first: 3, end: 4, before: 150, after: 0 } },
  { name: 'nothing', heights: [], count: 0, from: 0, to: 900, sight: { first: 0, end: 0, before: 0, after: 0 } },
])('draws the rows at $name and keeps the room of the others', ({ heights, count, from, to, sight }) => {
  expect(rowsInSight(heights, count, from, to)).toEqual(sight)
})
