import { expect, it } from 'vitest'
import { forest, tree, type PickNode } from './tree'

interface Candidate extends PickNode<Candidate> {
  uid: number | string
}

const company = (): Candidate[] => [
  {
    uid: 'd1', name: '工程部', type: 1, children: [
      { uid: 12, name: '张三', is_department_leader: 1, children: [] },
      { uid: 13, name: '李四', is_department_leader: '1' },
      { uid: 'd2', name: '空部门', type: 1, children: [{ uid: 'd3', name: '空岗位', type: 2 }] },
    ],
  },
  { uid: 'd4', name: '财务部', type: 1, children: [{ uid: 12, name: '张三' }] },
]
const byUid = { idKey: 'uid' }

it('offers people, marks leaders and drops departments without anybody', () => {
  expect(tree.addDisabledToTree(tree.removeNodesByCondition(company()))).toEqual([
    {
      uid: 'd1', name: '工程部', type: 1, disabled: true, children: [
        { uid: 12, name: '张三（负责人）', is_department_leader: 1, isLeader: true, disabled: false },
        { uid: 13, name: '李四', is_department_leader: '1', disabled: false },
      ],
    },
    { uid: 'd4', name: '财务部', type: 1, disabled: true, children: [{ uid: 12, name: '张三', disabled: false }] },
  ])
})

it('removes everywhere and leaves the original alone', () => {
  const original = company()
  const rest = tree.removeNodesByIds(original, [12, 'd2'], byUid)
  expect(tree.findNodesByIds(rest, [12, 13, 'd3'], byUid)).toEqual([{ uid: 13, name: '李四', is_department_leader: '1' }])
  expect(original).toEqual(company())
})

it('finds people once, by the exact id', () => {
  expect(tree.findNodesByIds(company(), [12], byUid)).toHaveLength(1)
  expect(tree.findNodesByIds(company(), ['12'], byUid)).toEqual([])
})

it('makes roots of rows that stand below nobody', () => {
  const [own, lost] = forest([{ node_id: 1, pid: 1 }, { node_id: 2, pid: 9 }, { node_id: 3, pid: 1 }], 'node_id', 'pid')
  expect(own!.children.map(({ node_id }) => node_id)).toEqual([3])
  expect(lost).toMatchObject({ node_id: 2, children: [] })
})
