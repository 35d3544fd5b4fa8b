import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import {
  arrGetTotal, deepClone, deepEscapePUA, formatCalendarDate, formatMoney, getPureTextFromHtml, getValueByList, inThrees,
  isPhoneNumber, minuteText, objtourl, phoneText, removeHTMLTags, removeKeysFromObject, toNumber,
} from '.'

describe('numbers', () => {
  it.each([
    [1234.5, '1,234.5'], [1000000, '1,000,000'], [0.126, '0.13'], [1.005, '1.01'], [-1.005, '-1.01'], [-0.001, '0'], [1e-7, '0'],
    ['1,234,567.891', '1,234,567.89'], ['面议', '面议'], [null, ''], [NaN, ''],
  ])('%o as money is %s', (amount, text) => expect(formatMoney(amount)).toBe(text))

  it.each([
    ['￥ 386512345.6789元', '￥ 386|512|345.6789元'], ['10288', '10|288'], ['5510.30元', '5|510.30元'],
    ['2026-12-16', '2026-12-16'], ['2026年', '2026年'], ['386,512', '386|512'],
    ['--元', '--元'],
    ['9876543.21 → 12345678.95432', '9|876|543.21 → 12|345|678.95432'],
  ])('%s is read as %s', (amount, parts) => expect(inThrees(amount).join('|')).toBe(parts))

  it('adds up what the server sends as texts, numbers or not at all', () => {
    expect(arrGetTotal([{ money: 0.1 }, { money: '0.2' }, { money: '' }, {}], 'money')).toBe(0.3)
    expect(arrGetTotal(null, 'money')).toBe(0)
    expect(arrGetTotal([{ money: 0.335 }, { money: 0.335 }, { money: 0.335 }], 'money')).toBe(1.01)
  })

  it.each([['12.5kg', 12.5], ['1,234.5元', 1234.5], ['1,2', 1], ['', 0], [null, 0], [7, 7]])('the number in %o is %f', (value, number) => {
    expect(toNumber(value)).toBe(number)
  })
})

describe('dates', () => {
  beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 0, 10, 9) }))
  afterEach(() => void vi.useRealTimers())

  it.each([
    ['', ''],
    ['2024-01-10 23:59', '今天 23:59'],
    ['2024-01-09 00:00', '昨天 00:00'],
    ['2024-01-08 23:00', '前天 23:00'],
    ['2024-01-07 11:00', '01-07 11:00'],
    ['2024-01-03 08:00', '2024-01-03 08:00'],
    ['2024-01-11 08:00', '明天 08:00'],
    ['2024-01-16 08:00', '01-16 08:00'],
    ['2024-01-17 08:00', '2024-01-17 08:00'],
  ])('"%s" reads "%s"', (date, text) => expect(formatCalendarDate(date)).toBe(text))

  it.each([['2024-01-10 07:30:15', '2024-01-10 07:30'], ['', '--'], ['下午', '--'], [null, '--']])(
    'the minute of %o is "%s"', (time, text) => expect(minuteText(time)).toBe(text),
  )
})

describe('records', () => {
  it('clones cycles, dates and shared parts', () => {
    const part = { at: new Date(0), pattern: /a/g }
    const original: Record<string, unknown> = { part, parts: [part, part.at] }
    original.self = original

    const clone = deepClone(original)
    expect(clone).toEqual(original)
    expect(clone.self).toBe(clone)
    expect(clone.part).not.toBe(part)
    const [sharedPart, sharedDate] = clone.parts as unknown[]
    expect(sharedPart).toBe(clone.part)
    expect(sharedDate).toBe((clone.part as typeof part).at)
  })

  it('leaves fields out', () => {
    expect(removeKeysFromObject({ a: 1, b: 2, c: 3 }, ['a', 'c'])).toEqual({ b: 2 })
    expect(removeKeysFromObject({ a: 1, b: 2 }, 'a')).toEqual({ b: 2 })
  })

  it('escapes private-use characters at any depth', () => {
    expect(deepEscapePUA({ cells: ['a\uE601楼', 5] })).toEqual({ cells: ['a\\uE601楼', 5] })
  })

  it.each([[7, 7], ['7', 5], [undefined, 5]])('picks %o from a list as %o', (value, picked) => {
    expect(getValueByList([{ id: 5 }, { id: 7 }], value)).toBe(picked)
  })
})

describe('texts', () => {
  it.each([
    ['138 0013 8000', true], ['+8613800138000', true], ['008613800138000', true], ['0571-88886666', true],
    ['138001380001', false], ['12000138000', false], ['15400138000', false], [13800138000, true], [null, false],
  ])('%o is a phone number: %s', (text, is) => expect(isPhoneNumber(text)).toBe(is))

  it.each([
    ['138-0013 8000', '13800138000'], ['+8613800138000', '+8613800138000'], ['4008208820', '4008208820'],
    ['021-5888-1234', '021-58881234'], ['(0571) 88886666', '0571-88886666'], ['+86 21 58881234', '021-58881234'],
  ])('reads the phone number %s as %s', (text, number) => expect(phoneText(text)).toBe(number))

  it('keeps the lines of rich text', () => {
    expect(getPureTextFromHtml('<p>一<br/>二</p><DIV class="x">三</DIV>\n<ul><li>四</li></ul>')).toBe('一\n二\n三\n四')
    expect([getPureTextFromHtml(null), removeHTMLTags(5)]).toEqual(['', '5'])
  })

  it('reads the signs that HTML writes as codes, and no tag in them', () => {
    expect(getPureTextFromHtml('A&amp;B地块&nbsp;<b>工长</b> &lt;b&gt; 梁高<5')).toBe('A&B地块 工长 <b> 梁高<5')
    expect(removeHTMLTags('<p>12月20日停水</p><p>A&amp;B地块提前储水</p>')).toBe('12月20日停水 A&B地块提前储水')
  })

  it('writes a record as a query', () => {
    expect(objtourl({ 'a b': '1#楼&', ids: [1], none: null, zero: 0 })).toBe('a%20b=1%23%E6%A5%BC%26&ids=%5B1%5D&none=&zero=0')
    expect([null, 'abc'].map(objtourl)).toEqual(['', ''])
  })
})
