import { expect, it } from 'vitest'
import { followPage, multiResult, shownLabel, startValues, turnAll } from './options'

const withIds = (...ids: unknown[]) => ids.map(id => ({ id, name: `${typeof id} ${id}` }))

it.each([
  { checked: ['3', '5'], ids: [3, 4, 5], ticked: [3, 5] },
  { checked: ['007', '', ' 7'], ids: [0, 7], ticked: ['007', '', ' 7'] },
  { checked: ['110101199003071234'], ids: [Number('110101199003071234')], ticked: ['110101199003071234'] },
  { checked: ['3'], ids: [3, '3'], ticked: ['3'] },
  { checked: '3', ids: [3], ticked: [] },
])('ticks $ticked for $checked among $ids', ({ checked, ids, ticked }) => {
  expect(startValues(checked, withIds(...ids), 'id')).toEqual(ticked)
})

it.each([
  { name: 'adds one', picked: [1, 5], before: [1], now: [1, 9], ticked: [1, 5, 9] },
  { name: 'takes one away', picked: [1, 5], before: [1, 2], now: [2], ticked: [5] },
  { name: 'hands over the same list again', picked: [5], before: [1], now: [1], ticked: [5] },
])('keeps what was ticked when the page $name', ({ picked, now, before, ticked }) => {
  expect(followPage(picked, now, before)).toEqual(ticked)
})

it('picks all that are offered behind those that are picked, and none of them the next time', () => {
  expect(turnAll([4, 9, 2], [1, 2, 3, 4])).toEqual([4, 9, 2, 1, 3])
  expect(turnAll([4, 9, 2], [2, 4])).toEqual([9])
})

it('answers with values in the order of picking, labels in the order of the list', () => {
  const options = withIds(1, 2, 3)
  expect(multiResult([3, 'gone', 1], options, 'name', 'id'))
    .toEqual({ value: [3, 'gone', 1], label: ['number 1', 'number 3'], selected: [options[0], options[2]] })
})

it.each([
  ['5', 'number 5'],
  [0, 'number 0'],
  ['', 'string '],
  [null, ''],
  [undefined, ''],
])('a field bound to %j shows "%s"', (bound, label) => {
  expect(shownLabel(bound, withIds(0, 5, ''), 'name', 'id')).toBe(label)
})
