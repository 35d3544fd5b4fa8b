import { expect, test } from 'vitest'
import { turnAll, turnProcess } from './filings'

test('processes stand in the order in which they were chosen', () => {
  expect(turnProcess([3, 1], 2)).toEqual([3, 1, 2])
  expect(turnProcess([3, 1, 2], 3)).toEqual([1, 2])
  expect(turnAll([4, 2], [1, 2, 3, 4, 5])).toEqual([4, 2, 1, 3, 5])
  expect(turnAll([4, 2, 1], [1, 2, 4])).toEqual([])
})
