import { expect, it } from 'vitest'
import { beginPrice, priceFields, type PriceForm } from './price'
import { noSupplier, supplierFields } from './suppliers'

it.each<[Partial<PriceForm>, object]>([
  [{ num: '3', price: '0.1' }, { price: '0.1', total: 0.3 }],
  [{ num: '1', price: '0.125' }, { total: 0.13 }],
  [{ num: '20', price: '0' }, { total: '' }],
  [{ num: '', price: '5' }, { total: '' }],
  [{ num: '3', total: '10', isTotalTyped: true }, { price: 3.33, total: '10' }],
  [{ num: '0', total: '10', isTotalTyped: true }, { price: '' }],
])('%j costs %j', (typed, expected) => {
  expect(priceFields({ ...beginPrice(), ...typed })).toMatchObject(expected)
})

it.each([
  [{ id: 7, name: '上海砾石建材有限公司' }, 7],
  [{ id: '', name: '路边五金店' }, 0],
  [noSupplier(), ''],
])('sends %j with the number %j', (supplier, supplyid) => {
  expect(supplierFields(supplier)).toEqual({ support_name: supplier.name, supplyid })
})
