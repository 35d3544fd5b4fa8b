import { expect, it } from 'vitest'
import { contactsOf, masked } from './capital'
import { readingOf } from './ledgers'
import { beginRow, contentOf, takeIds } from './moneyRows'
import { sumOverviews } from './projects'

it.each([[123.45, '••••••'], ['-5', '-•'], [0, ''], [undefined, '']])('hides a total of %s as "%s"', (total, text) =>
  expect(masked(total)).toBe(text))

it('adds up what is settled, and no contract that isn\'t yet', () => {
  expect(sumOverviews([
    { proid: 1, proname: '甲', money: 0, c_money: 50000, receivable: 0.1, arrears: 50000, bail: '1000' },
    { proid: 2, proname: '乙', money: '1234.5', receivable: 0.2, arrears: -3, bail: 0 },
  ])).toEqual({ '结算额(元)': '1,234.5', '回款(元)': '0.3', '欠款(元)': '-3', '保证金(元)': '1,000' })
})

it('takes the amount of an invoice as it is printed for a number', () =>
  expect(readingOf({ 发票金额: '￥1,280.50' })?.money).toBe('1280.50'))

it('names a contact of the main contractor by that, whatever their job', () => {
  const [main, ...others] = contactsOf({ groundassign: [], business: null, agent: [{ job: '质量员', name: '沈立', phone: '139 0000' }] })
  expect(main).toMatchObject({ title: '总包联系人', people: [{ job: '质量员', role: '总包联系人' }] })
  expect(others).toEqual([])
})

it('takes for an amount that was sent only one that has come since and is the same', () => {
  const row = (money: string, id?: number) => ({ ...beginRow(), money, id })
  const sent = ['100', '100', '7'].map(money => ({ ...row(money), sent: contentOf(row(money)) }))
  sent[1]!.money = '1000'
  takeIds(sent, [row('7', 1), row('88888', 2), row('100.0', 3), row('100', 4)], [1])
  expect(sent.map(({ id, money }) => [id, money])).toEqual([[3, '100'], [4, '1000'], [undefined, '7']])
})
