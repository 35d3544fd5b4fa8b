import { expect, it } from 'vitest'
import { placePages, readMargin } from './zoom'

const a4 = { width: 800, height: 2000 }

it.each([
  ['a wide document fits the screen', a4, 0, 1, { scale: 0.5, left: 0, width: 400, height: 1000 }],
  ['with its margins', a4, 40, 1, { scale: 0.4, left: 40, width: 400, height: 840 }],
  ['a narrow one keeps its size, in the middle', { width: 200, height: 300 }, 16, 1, { scale: 1, left: 100, width: 400, height: 316 }],
  ['fingers enlarge it beyond the screen', a4, 40, 4, { scale: 1.6, left: 40, width: 1360, height: 3240 }],
])('%s', (_, pages, margin, zoom, place) => {
  expect(placePages(pages, 400, margin, zoom)).toEqual(place)
})

it('takes a margin of 16 for whatever is no margin', () => {
  expect([null, '', 'wide', '-1', '0', '24'].map(readMargin)).toEqual([16, 16, 16, 16, 0, 24])
})
