import { expect, it } from 'vitest'
import { isIdNumber, isMobile } from './rules'

it.each([
  ['11010119900307123X', true],
  ['11010119900307123x', true],
  ['1101011990030712', false],
  ['110101199013071234', false],
  ['010101199003071234', false],
  ['110101170003071234', false],
])('takes %s for an ID number: %s', (text, valid) => {
  expect(isIdNumber(text)).toBe(valid)
})

it('tells mobile numbers from others', () => {
  expect(['13800138000', '12000138000', '1380013800', '138001380001'].map(isMobile)).toEqual([true, false, false, false])
})
