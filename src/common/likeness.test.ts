import { expect, test } from 'vitest'
import { likeness, marksOf } from './likeness'

const sent = { material_id: 7, num: '30', price: 168, time: '2026-12-16', remark: '', photos: [5, 6] }

test.each([
  ['all', { MaterialID: '7', Num: 30, Price: '168.00', Time: '2026-12-16T00:00:00', Remark: null, photos: [{ url: '/6.jpg' }] }],
  ['all', { ...sent, photos: ['6', '5'] }],
  ['some', { num: 30, price: 168 }],
  ['some', {}],
  ['most', { ...sent, remark: '另一个' }],
  [undefined, { ...sent, price: '186.00' }],
  [undefined, { num: 5, price: 168 }],
  [undefined, { num: 3, price: 16, time: '2026-12-17', material_id: 7 }],
])('%s of what was sent stands in %o', (expected, stored) => {
  expect(likeness(stored, sent)).toBe(expected)
})

test('two resident\'s numbers that differ in their last digit are two', () => {
  expect(likeness({ userid: '320106198001010011' }, { userid: '320106198001010012' })).toBeUndefined()
})

test('a user knows a record by its amounts, and by when it was added', () => {
  const payment = { id: 3, Money: '7000.00', account: '6222', time: '2026-12-15', addtime: '2026-12-16T10:03:22', by: { num: 1 } }
  expect(marksOf(payment)).toEqual(['7000.00', '2026-12-16 10:03'])
})
