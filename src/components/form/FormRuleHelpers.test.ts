import { expect, it } from 'vitest'
import { findNodeById, mapOptionList, mapOptionTree } from './FormRuleHelpers'

it('finds a node before its next sibling', () => {
  const tree = [{ id: 1, name: 'a', children: [{ id: 2, name: 'b' }] }, { id: 2, name: 'c' }]
  expect(findNodeById(tree, 2)?.name).toBe('b')
  expect(findNodeById(tree, '2')).toBeNull()
})

it('names the nameless, so that they can be chosen, and keeps what it is asked to', () => {
  const rows = [{ id: 1, name: '', company_type: 1, phone: '1' }]
  expect(mapOptionList(rows, ['company_type'])).toEqual([{ id: 1, name: '无名字', company_type: 1 }])
  expect(mapOptionTree([{ id: 1, name: '工程部', children: [{ id: 2, name: '' }] }]))
    .toEqual([{ id: 1, name: '工程部', children: [{ id: 2, name: '无名字' }] }])
})
