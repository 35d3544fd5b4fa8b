import { expect, it } from 'vitest'
import { isOutOfRange, signState, workedTime, type SignAnswer } from './signStatus'

const site = { PrjPositionXYVal: '{"Latitude":31,"Longitude":121}', SignRange: '500' }

it.each<[string, SignAnswer, object]>([
  ['nothing', {}, { code: 0, id: 0 }],
  ['a pending transfer', { turn: 1 }, { code: 2 }],
  ['a sign-in', { signed: 1, data: { ID: 7, WorkRemark: '浇筑' } }, { code: 1, id: 7, isOutsideWork: false }],
  ['a transferred one', { signed: 1, data: { ID: 7 }, count: '2' }, { code: 3 }],
  ['a team sign-in', { signed: 1, is_team_signed: '1', data: { ID: 7, WorkRemark: '出差' }, count: 2 }, { code: 1, isOutsideWork: false }],
  ['work elsewhere', { signed: 1, data: { ID: 7, WorkRemark: '去总部出差' } }, { isOutsideWork: true }],
])('reads %s', (_, answer, state) => {
  expect(signState(answer)).toMatchObject(state)
})

it.each([
  [31.0044915, site, false],
  [31.0045, site, true],
  [32, { ...site, SignRange: 0 }, false],
  [32, { SignRange: 500 }, false],
])('at latitude %f the range is left: %s', (latitude, prodata, isOut) => {
  expect(isOutOfRange(signState({ signed: 1, prodata }), { latitude: String(latitude), longitude: '121' })).toBe(isOut)
})

it.each([[45, '45 分钟'], [120, '2 小时'], [135, '2 小时 15 分']])('%i minutes are %s', (minutes, text) => {
  expect(workedTime(minutes)).toBe(text)
})
