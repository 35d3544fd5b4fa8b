import { expect, it } from 'vitest'
import { contentOf, isOf } from './claimForm'

const claim = { remark: '发电机', detail: [{ time: '2026-12-16 00:00:00', name: '柴油', num: '60', price: '7.85' }] }

it.each([
  ['the same', {}, true],
  ['the same of the day before', { detail: [{ ...claim.detail[0], time: '2026-12-15' }] }, false],
  ['one for another reason', { remark: '塔吊' }, false],
])('takes for what a form has sent %s: %o', (_, more, isIt) => {
  expect(isOf(contentOf(claim), { ...claim, ...more })).toBe(isIt)
})
