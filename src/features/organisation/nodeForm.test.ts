import { expect, it } from 'vitest'
import { directMembers, membersWithin } from './editItems'
import { formOf, hasWorkType, readWorkTypes } from './nodeForm'
import type { OrgNode } from './orgNode'

it.each<[OrgNode['work_type'], string[]]>([
  ['钢筋工', ['钢筋工']],
  [' ["钢筋工","木工"]', ['钢筋工', '木工']],
  [['木工', ''], ['木工']],
  ['[木工', []],
  ['  ', []],
  [null, []],
])('reads the work type %j', (value, names) => {
  expect(readWorkTypes(value)).toEqual(names)
})

it('asks for a work type of crews, and of posts that are renamed, in projects only', () => {
  const node: OrgNode = { id: 1, pid: 0, name: '' }
  const needs = (facts: Partial<OrgNode>, org_type: 1 | 2, isNew: boolean) =>
    hasWorkType(formOf({ ...node, ...facts }), { node, org_type, project_id: 0 }, isNew)
  expect([needs({ team_kind: 'class' }, 2, true), needs({ node_type: 2 }, 2, false)]).toEqual([true, true])
  expect([needs({ team_kind: 'team' }, 2, true), needs({ node_type: 2 }, 2, true), needs({ team_kind: 'class' }, 1, true)])
    .toEqual([false, false, false])
})

it('names everybody once, by what the server knows them by', () => {
  const person = (id: number, name: string): OrgNode => ({ id, pid: 0, name, isUser: 1, org_self_person_id: id % 10 })
  const finance: OrgNode = {
    id: 3, pid: 0, name: '财务部', holder_id: 1, holder_name: '周敏',
    children: [person(11, '周敏'), person(12, '许文静'), { id: 4, pid: 3, name: '出纳', holder_id: 2, holder_name: '许文静' }],
  }
  expect(directMembers(finance).map(({ name }) => name)).toEqual(['周敏', '许文静'])
  expect(directMembers({ ...finance, holder_id: 5, holder_name: '罗志强' })[0]).toMatchObject({ personId: 5, name: '罗志强' })
  expect(membersWithin([finance, { ...finance, name: '资金部' }]).map(({ personId, nodeName }) => [personId, nodeName]))
    .toEqual([[1, '财务部'], [2, '财务部']])
})
