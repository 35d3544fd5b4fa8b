import { expect, test } from 'vitest'
import { turnProcess } from './filings'

test('processes stand in the order in which they were chosen', () => {
  expect(turnProcess([3, 1], 2)).toEqual([3, 1, 2])
  expect(turnProcess([3, 1, 2], 3)).toEqual([1, 2])
})
