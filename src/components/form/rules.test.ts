import { expect, it } from 'vitest'
import { isIdNumber, isMobile, mobileText } from './rules'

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

it.each(['+86 138-0013-8000', '8613800138000', '138 0013 80001'])('takes %s for a mobile number, pasted or typed', text => {
  expect(mobileText(text)).toBe('13800138000')
  expect([...text].reduce((typed, sign) => mobileText(typed + sign), '')).toBe('13800138000')
})
