// @vitest-environment node
import { expect, test } from 'vitest'
import { createStandIn } from '../../app'

test('nobody finds the uploads of others by counting on from the number of their own', () => {
  const numbers = createStandIn().state.files.map(({ id }) => id)
  // Two numbers count as near when they are less than 1000 apart.
  const near = numbers.filter(number => numbers.some(other => other !== number && Math.abs(other - number) < 1000))
  // With fewer than two files nothing could be near, so the length is checked too.
  expect([numbers.length > 1, near]).toEqual([true, []])
})
