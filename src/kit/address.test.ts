import { expect, it } from 'vitest'
import { readAddress, writeAddress } from './address'

it.each([
  ['/pages/user/login/login', '', 'pages/user/login/login'],
  ['pages/user/login/login', '', 'pages/user/login/login'],
  ['./detail/detail?id=5', 'pages/notice/index', 'pages/notice/detail/detail'],
  ['../order/order', 'pages/material/arv/agreeArv', 'pages/material/order/order'],
])('%s opened from "%s" is %s', (text, opener, route) => {
  expect(readAddress(text, {}, opener).route).toBe(route)
})

it('hands parameters over exactly, also through the address bar', () => {
  const params = { name: '1#楼 50%', search: 'a&b=c+d', mood: '👷', note: '%41', page: 2, rows: [{ id: 1 }], none: undefined }
  const address = readAddress('/pages/a/a', params)
  expect(address.params).toEqual({ name: '1#楼 50%', search: 'a&b=c+d', mood: '👷', note: '%41', page: '2', rows: '[{"id":1}]' })
  expect(readAddress(writeAddress(address))).toEqual(address)
})

it('decodes a query from outside once and forgives one that was never encoded', () => {
  expect(readAddress('/p?a=%E6%A5%BC&b=50%&c=x=y&d').params).toEqual({ a: '楼', b: '50%', c: 'x=y', d: '' })
})
