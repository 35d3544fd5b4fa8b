import { expect, test } from 'vitest'
import { findSubItem } from './acceptedParts'

test('of sub-items that go through the same, the first one of the last group is meant, or the one that was chosen', () => {
  const item = (name: string, ...part_tag_id: number[]) => ({ name, part_tag_id })
  const groups = [
    { name: '地基', part: [item('钢筋', 1, 2), item('模板', 3)] },
    { name: '主体', part: [item('梁钢筋', 1, 2), item('板钢筋', 1, 2)] },
    { name: '屋面', part: null },
  ]
  expect(findSubItem(groups, [1, 2])?.name).toBe('梁钢筋')
  expect(findSubItem(groups, [1, 2], '钢筋')?.name).toBe('钢筋')
  expect(findSubItem(groups, [2, 1], '钢筋')).toBeUndefined()
  expect(findSubItem(groups, [])).toBeUndefined()
})
