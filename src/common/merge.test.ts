import { expect, test } from 'vitest'
import { merge, mergeSince } from './merge'

const row = (id: number | undefined, money: string, remark = '') => ({ id, money, remark })

interface Case {
  began: unknown
  mine: unknown
  now: unknown
  found?: unknown
  sent?: unknown
  holds: unknown
}

test.each<[string, Case]>([
  ['each changed another field', {
    began: { name: '张', phone: '138', note: '' },
    mine: { name: '张三', phone: '138', note: '' },
    now: { name: '张', phone: '139', note: null },
    holds: { name: '张三', phone: '139', note: '' },
  }],
  ['each changed another row, and added one', {
    began: [row(1, '100'), row(2, '200')],
    mine: [row(1, '150'), row(2, '200'), row(undefined, '400')],
    now: [row(1, '100', '已核'), row(2, '250'), row(3, '300')],
    holds: [row(1, '150', '已核'), row(2, '250'), row(undefined, '400'), row(3, '300')],
  }],
  ['rights, days and people are added and taken away', { began: [1, 2, 3], mine: [1, 3, 4], now: ['1', '2', '5'], holds: [1, 4, '5'] }],
  ['one changed the order, the other a row', {
    began: [row(1, 'a'), row(2, 'b')],
    mine: [row(2, 'b'), row(1, 'a')],
    now: [row(1, 'a'), row(2, 'c'), row(3, 'd')],
    holds: [row(2, 'c'), row(3, 'd'), row(1, 'a')],
  }],
  ['rows without ids: one was changed while somebody put another one in the place of a third', {
    began: [{ name: '甲' }, { name: '乙' }, { name: '丙' }],
    mine: [{ name: '甲' }, { name: '乙' }, { name: '丙丙' }],
    now: [{ name: '乙' }, { name: '丙' }, { name: '丁' }],
    holds: [{ name: '乙' }, { name: '丙丙' }, { name: '丁' }],
  }],
  ['somebody deleted a row that the user left alone', {
    began: [row(1, '1'), row(2, '2')], mine: [row(1, '9'), row(2, '2')], now: [row(1, '1')], holds: [row(1, '9')],
  }],
  ['both changed the same alike', { began: { money: 100 }, mine: { money: '300.00' }, now: { money: 300 }, holds: { money: '300.00' } }],
  ['the first try comes back as the server writes it', {
    began: { day: '', from: '', money: '' },
    sent: { day: '2026-12-16', from: '07:30', money: '5' },
    mine: { day: '2026-12-16', from: '07:30', money: '5' },
    now: { day: '2026-12-16T00:00:00', from: '07:30:00', money: '5.00' },
    holds: { day: '2026-12-16', from: '07:30', money: '5' },
  }],
  ['the form has filled in something by itself', {
    began: { firm: { id: 1, staff: [] }, crew: '', note: '' },
    found: { firm: { id: 1, staff: [{ id: 7, name: '' }] }, crew: 4, note: '' },
    mine: { firm: { id: 1, staff: [{ id: 7, name: '' }] }, crew: 4, note: 'x' },
    now: { firm: { id: 2, staff: [] }, crew: '', note: '' },
    holds: { firm: { id: 2, staff: [] }, crew: 4, note: 'x' },
  }],
  ['another choice goes as a whole', {
    began: { firm: { id: 1, name: '甲' }, note: 'a' },
    mine: { firm: { id: 2, name: '乙' }, note: 'a' },
    now: { firm: { id: 1, name: '甲' }, note: 'b' },
    holds: { firm: { id: 2, name: '乙' }, note: 'b' },
  }],
  ['the first try arrived, and was corrected', {
    began: { money: 1, note: '' },
    sent: { money: 2, note: '' },
    mine: { money: 3, note: '' },
    now: { money: 2, note: 'x' },
    holds: { money: 3, note: 'x' },
  }],
  ['the first try arrived, and was taken back', {
    began: { money: 1, days: [1] },
    sent: { money: 2, days: [1, 2] },
    mine: { money: 1, days: [1] },
    now: { money: 2, days: [1, 2] },
    holds: { money: 1, days: [1] },
  }],
  ['the first try arrived and was taken back, while somebody chose another one', {
    began: { days: [1, 2] }, sent: { days: [1] }, mine: { days: [1, 2] }, now: { days: [1, 3] }, holds: { days: [1, 2, 3] },
  }],
  ['long numbers and those with zeros in front are texts', {
    began: { card: '440301199001011234', code: '007' },
    mine: { card: '440301199001011234', code: '007', x: 1 },
    now: { card: '440301199001011235', code: '07' },
    holds: { card: '440301199001011235', code: '07', x: 1 },
  }],
])('%s', (_, { holds, ...versions }) => {
  expect(merge(versions)).toEqual({ merged: holds, clashes: [] })
})

test.each([
  ['the same field', { began: row(1, '100'), mine: row(1, '200'), now: row(1, '300', 'x') }, row(1, '200', 'x'), row(1, '300', 'x')],
  [
    'a row without an id',
    { began: [{ name: '甲', phone: '1' }], mine: [{ name: '乙', phone: '2' }], now: [{ name: '甲', phone: '3' }] },
    [{ name: '乙', phone: '2' }], [{ name: '甲', phone: '3' }],
  ],
  ['a row that somebody has deleted', { began: [row(1, '100')], mine: [row(1, '200')], now: [] }, [row(undefined, '200')], []],
])('both have changed %s: the winner decides', (_, versions, mine, now) => {
  expect(merge<unknown>(versions)).toMatchObject({ merged: mine, clashes: [{}] })
  expect(merge<unknown>(versions, 'now')).toMatchObject({ merged: now, clashes: [{}] })
})

test('what the user holds stays the same object', () => {
  const photo = { url: 'blob:1' }
  const mine = { rows: [{ id: 1, money: '5', photos: [photo] }] }
  const began = { rows: [{ id: 1, money: '4', photos: [] }] }
  const now = { rows: [{ id: 1, money: '4', photos: [], remark: 'x' }] }
  expect(merge({ began, mine, now }).merged.rows[0]!.photos[0]).toBe(photo)
})

test('what was taken away with a lost answer can be given back, beside what others choose all the time', () => {
  const bringIn = mergeSince([1, 2])
  expect(bringIn([1], [1, 2, 3])).toEqual([1, 3])
  expect(bringIn([1, 2], [1, 3, 4])).toEqual([1, 2, 3, 4])
  // This time it hasn't arrived.
  expect(bringIn([1, 2], [1, 3, 4])).toEqual([1, 2, 3, 4])
})
