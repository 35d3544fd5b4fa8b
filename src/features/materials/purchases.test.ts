import { expect, it } from 'vitest'
import { followUp, isDealReady } from './dealPrice'
import { beginPrice, leftOf, priceFields, reckon, type PriceForm } from './price'
import { noSupplier, supplierFields } from './suppliers'

it.each<[Partial<PriceForm>, object]>([
  [{ num: '3', price: '0.1' }, { total: 0.3 }],
  [{ num: '1', price: '0.125' }, { total: 0.13 }],
  [{ num: '20', price: '0' }, { total: '' }],
  [{ num: '', price: '5' }, { total: '' }],
  [{ num: '3', total: '10', isTotalTyped: true }, { price: 3.33 }],
  [{ num: '0', total: '10', isTotalTyped: true }, { price: '' }],
])('%j costs %j', (typed, expected) => {
  expect(reckon({ ...beginPrice(), ...typed })).toEqual(expected)
})

it('leaves what is weighed to the kilogram as it is', () => {
  expect([leftOf('12.345'), leftOf(12.345, [{ num: '5.111' }]), leftOf(0.3, [{ num: 0.1 }])]).toEqual([12.345, 7.234, 0.2])
})

it('sends the total that was typed, also where the unit price is to be typed from now on', () => {
  expect(priceFields({ num: '3', price: '3.33', total: '10', isTotalTyped: false })).toEqual({ num: '3', price: '3.33', total: 10 })
})

it.each([
  [{ id: 7, name: '上海砾石建材有限公司' }, 7],
  [{ id: '', name: '路边五金店' }, 0],
  [noSupplier(), ''],
])('sends %j with the number %j', (supplier, supplyid) => {
  expect(supplierFields(supplier)).toEqual({ support_name: supplier.name, supplyid })
})

it.each<[Partial<PriceForm>, 'num' | 'price' | 'total', object, boolean]>([
  [{ num: '3', price: '2.5' }, 'price', { total: '7.5' }, true],
  [{ num: '3', total: '10' }, 'total', { price: String(10 / 3) }, true],
  [{ num: '8', price: '2', total: '6' }, 'num', { total: '16' }, true],
  [{ num: '9', price: '2', total: '6' }, 'num', { total: '18' }, false],
  [{ num: '8', price: '0' }, 'price', { total: '' }, false],
])('of 8 that are left, %j makes %j', (typed, field, expected, isReady) => {
  const form = { ...beginPrice(), ...typed }
  expect(followUp(form, field)).toEqual(expected)
  expect(isDealReady({ ...form, ...followUp(form, field) }, '8')).toBe(isReady)
})
