import { expect, it } from 'vitest'
import type { OrgNode } from './orgNode'
import * as ops from './OrgTreeOps'

const person = (id: number, name: string): OrgNode => ({ id, pid: 0, name, isUser: 1, org_self_person_id: id + 1000 })
const department = (id: number, name: string, children: OrgNode[] = []): OrgNode => ({ id, pid: 0, name, node_type: 1, children })

const company = () => [
  department(1, '澄垣建设', [
    person(11, '张伟'),
    person(12, '王芳'),
    department(2, '工程部', [person(21, '李强'), department(3, '财务组')]),
    department(4, '财务部', [person(41, '赵敏')]),
  ]),
]

/** The ids of a tree as nested lists. */
const shape = (tree: OrgNode[]): unknown[] => tree.map(({ id, children }) => (children?.length ? [id, ...shape(children)] : id))

it.each([
  // The id, and whether it moves up, down, to a higher level, to a lower one, and goes.
  [1, false, false, false, false, false],
  [11, false, true, true, false, true],
  [12, true, false, true, true, true],
  [2, false, true, true, true, true],
  [4, true, false, true, true, true],
  ['11', false, false, true, false, true],
])('says what node %s may do', (id, up, down, upgrade, demote, remove) => {
  const tree = company()
  const rules = [ops.canMoveNodeUp, ops.canMoveNodeDown, ops.canUpgrade, ops.canDemote, ops.canDeleteNode]
  expect(rules.map(may => may(tree, id))).toEqual([up, down, upgrade, demote, remove])
})

it('lets either of two roots go', () => {
  const tree = [...company(), department(5, '外协单位')]
  expect([1, 5].map(id => ops.canDeleteNode(tree, id))).toEqual([true, true])
})

it.each<[string, (tree: OrgNode[]) => boolean, unknown[]]>([
  ['up', tree => ops.moveNodeUp(tree, 4), [[1, 11, 12, [4, 41], [2, 21, 3]]]],
  ['down', tree => ops.moveNodeDown(tree, 11), [[1, 12, 11, [2, 21, 3], [4, 41]]]],
  ['to a higher level', tree => ops.moveNodeUpgrade(tree, 3), [[1, 11, 12, [2, 21], 3, [4, 41]]]],
  ['to a lower level', tree => ops.moveNodeDemote(tree, 4), [[1, 11, 12, [2, 21, 3, [4, 41]]]]],
  ['out of the tree', tree => ops.deleteNode(tree, 2), [[1, 11, 12, [4, 41]]]],
])('moves a node %s', (_, move, expected) => {
  const tree = company()
  expect(move(tree)).toBe(true)
  expect(shape(tree)).toEqual(expected)
})

it('changes nothing where there is nothing to change', () => {
  const tree = company()
  const refused = [
    ops.moveNodeUp(tree, 11), ops.moveNodeDown(tree, 4), ops.moveNodeUpgrade(tree, 1), ops.moveNodeDemote(tree, 11),
    ops.createChildNode(tree, 9, '新部门'), ops.renameNode(tree, '2', '新名称'), ops.deleteNode(tree, 9),
  ]
  expect(refused).toEqual(refused.map(() => false))
  expect(tree).toEqual(company())
})

it('adds and renames departments, and numbers them anew', () => {
  const tree = company()
  ops.createChildNode(tree, 3, '出纳组', true)
  ops.renameNode(tree, 4, '资金部')
  ops.resetTreeSort(tree)
  const added = ops.findNodeById(tree, 3)!.children![0]!
  expect(added).toMatchObject({ pid: 3, name: '出纳组', is_division: 1, is_enable: 1, sort: 1, children: [] })
  expect(ops.findNodeById(tree, 4)).toMatchObject({ name: '资金部', is_division: 0, sort: 4 })
})

it('finds by name what matches, with all it has, and the way to it', () => {
  const tree = company()
  expect(shape(ops.searchTreeByName(tree, ' 财务 '))).toEqual([[1, [2, 3], [4, 41]]])
  const all = ops.searchTreeByName(tree, '  ')
  expect(all).toEqual(tree)
  expect(ops.findNodeById(all, 3)).not.toBe(ops.findNodeById(tree, 3))
  expect(tree).toEqual(company())
})

it('leaves people out at every depth, and the original alone', () => {
  const tree = company()
  expect(shape(ops.filterTreeExcludeUser(tree))).toEqual([[1, [2, 3], 4]])
  expect(tree).toEqual(company())
})

it('finds holders, and lets them stand in their departments, where they can be picked', () => {
  const held = { ...department(41, '财务部'), holder_id: 7, holder_name: '周敏' }
  const post: OrgNode = { id: 42, pid: 41, name: '会计', node_type: 2, holder_id: 8, holder_name: '' }
  expect(ops.searchTreeByName([held, post], '周敏')).toEqual([held])
  const tree = ops.setTreeDisabledByUser(ops.expandPositionHolders(ops.addTreeOriginId([held, post])))
  expect(tree[0]!.children).toEqual([{
    id: '41-holder', originId: 7, pid: 41, name: '周敏', position: '财务部', mobile: '',
    isUser: 1, isLeader: 0, isAdmin: 0, isMe: 0, disabled: false,
  }])
  expect(tree[1]).toMatchObject({ originId: 42, disabled: true })
  expect(tree[1]!.children).toBeUndefined()
  expect(ops.findUserNodeByOriginId(tree, 7)!.id).toBe('41-holder')
})

it('finds a person first in the list that comes before the children', () => {
  const [first, second] = [person(11, '张伟'), person(12, '张伟')].map(node => ({ ...node, org_self_person_id: 5 }))
  const tree = ops.addTreeOriginId([{ ...department(5, '总经办', [second!]), send_list: [{ ...first!, originId: 5 }] }])
  expect(ops.findUserNodeByOriginId(tree, 5)!.id).toBe(11)
  expect(ops.findUserNodeByOriginId(tree, '5')).toBeNull()
})
