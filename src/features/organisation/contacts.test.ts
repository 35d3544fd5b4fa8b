import { expect, it } from 'vitest'
import { addContacts, entriesOf, sortContactsList } from './contacts'

it('lists every number of an address book by name, the nameless last', () => {
  const entries = entriesOf([
    { name: '', phones: ['010-8888 6666'] },
    { name: '张伟', phones: ['138-0000-0001', '13900000002'] },
    { name: ' 李强', phones: ['13700000003'] },
  ])
  expect(sortContactsList(entries)).toEqual([
    { username: ' 李强', id: '13700000003', name: ' 李强：13700000003' },
    { username: '张伟', id: '13800000001', name: '张伟：13800000001' },
    { username: '张伟', id: '13900000002', name: '张伟：13900000002' },
    { username: '', id: '010-88886666', name: '无名称：010-88886666' },
  ])
})

it('lists a number once, under the name that the file gives it', () => {
  const known = entriesOf([{ name: '王工', phones: ['13800000001'] }])
  const all = addContacts(known, [{ name: '王建国', phones: [{ number: '13800000001' }] }, { name: '无号码' }])
  expect(all.map(({ name }) => name)).toEqual(['王建国：13800000001'])
})
