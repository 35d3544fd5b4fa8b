import { expect, it } from 'vitest'
import { audienceFields, audienceText, lackOf, type Audience } from './audience'

const chosen: Audience = {
  type: 1,
  deptGroups: [
    { type: 'company', name: '公司', depts: [{ id: '3', name: '工程部' }] },
    { type: 'project', name: '云栖苑', project_id: '12', depts: [{ id: 4, name: '钢筋班' }, { id: 5, name: '木工班' }] },
  ],
  selectUsers: [{ type: 'company', name: '公司', users: [{ id: 9, name: '周敏' }] }],
}

it('sends and counts only what the kind of audience asks for', () => {
  expect(audienceFields(chosen)).toEqual({
    type: 1,
    dept_list: [
      { dept_id: 3, dept_type: 1, project_id: 0 },
      { dept_id: 4, dept_type: 2, project_id: 12 },
      { dept_id: 5, dept_type: 2, project_id: 12 },
    ],
  })
  expect(audienceFields({ ...chosen, type: 2 })).toEqual({ type: 2, person_ids: [9] })
  expect(audienceFields({ ...chosen, type: 0 })).toEqual({ type: 0 })
  expect([0, 1, 2].map(type => audienceText({ ...chosen, type: type as 0 | 1 | 2 }))).toEqual(['所有人', '已选3个部门', '已选1人'])
  expect(lackOf({ ...chosen, type: 2, selectUsers: [] })).toBe('请选择指定成员')
})
