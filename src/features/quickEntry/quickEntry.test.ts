/*
 * Checks the rules of quick entry on small hand-made data: naming a code, placing workers in the
 * organisation, reading trades, restoring a form, building the payload and working out approvers.
 * Most cases on targets share one list of nodes, whose ids and paths depend on each other, so a
 * change to one node can alter several expectations. The payload cases start from one complete job
 * and replace only what they are about.
 */
import { expect, test } from 'vitest'
import type { OrgNode } from '@/features/organisation/orgNode'
import { storage } from '@/kit/storage'
import { readLastForm, type QuickEntryProject } from './context'
import { buildPayload, qrDisplayName } from './entryCode'
import { findGeneralManager, isPickable, lacksApprover, moveNode, nodeApproverText, nodeToFill, type EntryFlowNode } from './entryFlow'
import {
  buildOrgTree, buildTargetsPayload, legacyTarget, mergeDefaults, pickedTargets, pickTarget, stripClassSuffix, targetWorkTypeOf,
  type EntryTargetNode,
} from './targets'
import { optionsOf, previewWorkTypeNames, resolveWorkTypes } from './workTypes'

test.each([['云栖苑项目', '云栖苑项目-工人-入场登记'], ['云栖苑', '云栖苑项目-工人-入场登记'], [' ', '入场登记']])('the code of %o is called %o', (project, name) =>
  expect(qrDisplayName(project, '工人')).toBe(name))

/**
 * The trades come from different sources on purpose: node 2 has only its name, node 3 a JSON text
 * whose first entry is empty, and node 4 only the class in its path. Node -3 has no class_id, so
 * its id turned positive, 3, leads to its class.
 */
const nodes: EntryTargetNode[] = [
  { node_id: 1, name: '主体队', path: '项目部 > 主体队', level: 'team', team_id: 1 },
  { node_id: 2, name: '钢筋班2', path: '项目部 > 主体队 > 钢筋班2', level: 'class', team_id: 1, holder_name: '黄国平' },
  { node_id: 3, name: '木工班', path: '项目部 > 主体队 > 木工班', level: 'class', team_id: 1, work_type: '["","木工"]' },
  { node_id: 4, name: '一组', path: '项目部 > 主体队 > 木工班 > 一组', level: 'group', team_id: 1 },
  { node_id: -3, name: '木工班小组（新建）', path: '项目部 > 主体队 > 木工班 > 木工班小组（新建）', is_new: 1, team_id: 1 },
  { node_id: -9, name: '瓦工班（新建）', path: '项目部 > 主体队 > 瓦工班（新建）', is_new_class: 1, work_type: '瓦工', anchor_id: 1, team_id: 1 },
]
const at = (id: number) => nodes.find(({ node_id }) => node_id === id)

test.each([[1, ''], [2, '钢筋'], [3, '木工'], [4, '木工'], [-3, '木工'], [-9, '瓦工']])('node %i stands for %o', (id, type) =>
  expect(targetWorkTypeOf(at(id), nodes)).toBe(type))

// A bare 班 would leave nothing once the ending is cut, so the full name is kept.
test.each([['钢筋班2', '钢筋'], ['班', '班'], ['木工', '木工']])('%o is for %o', (name, type) => expect(stripClassSuffix(name)).toBe(type))

test('the tree begins with the teams, and a name on the way becomes its node', () => {
  // Reversed, the children come before their parents: 主体队 and 木工班 are first made as mere names and
  // turn into nodes later. The rows keep the order in which they first appeared.
  const [team] = buildOrgTree([...nodes].reverse())
  expect(team).toMatchObject({ label: '主体队', value: 1 })
  expect(team!.children.map(({ label }) => label)).toEqual(['瓦工班（新建）', '木工班', '钢筋班2（黄国平）'])
  // Both nodes have the same path, so the second gets a key of its own, with "#6" at the end,
  // instead of overwriting the first.
  const twins = [{ node_id: 5, path: '部门 > 一组' }, { node_id: 6, path: '部门 > 一组' }]
  expect(buildOrgTree(twins)[0]!.children.map(({ value }) => value)).toEqual([5, 6])
})

test('each trade has one target: what the user has set, or what the server proposes', () => {
  // Node 99 isn't in the list, so the proposal for 瓦工 is passed over.
  const proposed = [{ work_type: '木工', node_id: 3 }, { work_type: '钢筋', node_id: 2 }, { work_type: '瓦工', node_id: 99 }]
  expect(mergeDefaults([], nodes, proposed, ['木工', '钢筋', '瓦工'], new Set())).toEqual([3, 2])
  // 木工 is pinned, so the user's node 4 outlasts the proposed 3; node 2 goes because 钢筋 is no
  // longer wanted.
  expect(mergeDefaults([4, 2], nodes, proposed, ['木工'], new Set(['木工']))).toEqual([4])
  expect(mergeDefaults([4], nodes, proposed, ['木工'], new Set())).toEqual([3])
  // Both trades lead to node 1, which is listed once.
  expect(mergeDefaults([], nodes, [{ work_type: '木工', node_id: 1 }, { work_type: '钢筋', node_id: 1 }], ['木工', '钢筋'], new Set())).toEqual([1])
  // Node 4 stands for 木工 like node 3 and replaces it, while 钢筋 keeps node 2. For the company, on
  // the next line, trades don't count and only the tapped node remains.
  expect(pickTarget([3, 2, 4], 4, true, nodes, false)).toEqual([2, 4])
  expect(pickTarget([-3, 2], 2, true, nodes, true)).toEqual([2])
})

test('what is picked goes into the code', () => {
  // The team itself stands for no trade, so it is hidden as soon as another pick has one.
  expect(pickedTargets([1, 2, -3], nodes, false).map(({ label }) => label)).toEqual(['主体队 > 钢筋班2（黄国平）', '主体队 > 木工班 > 木工班小组'])
  expect(buildTargetsPayload([1, 4, -3, -9], nodes)).toEqual([
    { team_node_id: 1, org_node_id: 4, group_new: 0, class_id: 0, group_name: '' },
    { team_node_id: 1, org_node_id: 0, group_new: 1, class_id: 3, group_name: '木工班小组' },
    { team_node_id: 1, org_node_id: 0, group_new: 1, class_id: 0, group_name: '瓦工班', work_type: '瓦工', anchor_id: 1 },
  ])
  expect(legacyTarget([4], nodes)).toEqual({ target_team_node_id: 1, target_org_node_id: 4, target_group_new: 0 })
  // A pick without a trade goes before the first pick, so team 1 is named here and not group 4.
  expect(legacyTarget([4, 1], nodes)).toEqual({ target_team_node_id: 1, target_org_node_id: 0, target_group_new: 0 })
})

test('a template may name trades that the dictionary lacks', () => {
  // 架子工 brings its own id and 木工 gets 1 from the options; 电工 has id 0 and is in neither list, so
  // it is left out.
  const listed = [{ work_type_id: 8, work_type_name: '架子工' }, { id: 0, name: '电工' }, '木工']
  const options = optionsOf([{ id: 1, name: '木工' }], [{ id: 8, name: '架子工' }])
  expect(resolveWorkTypes(listed, options)).toEqual([{ id: 8, name: '架子工' }, { id: 1, name: '木工' }])
  expect(optionsOf([], []).map(({ name }) => name)).toEqual(['瓦工', '普工', '木工', '钢筋工'])
  expect(previewWorkTypeNames({ id: 1, name: '', contract_template_id: 1, wage_config: [{ label: '木工' }] }, [])).toEqual(['木工'])
})

test('a form that an older version kept can be filled in again', () => {
  // The key ends in 0 because no user is stored here; the ids are texts and the wage is a number,
  // to show that both are converted.
  storage.set('quick_entry_last_form_1_0', { projectId: '7', specialtyId: '5', wage: 380 })
  expect(readLastForm(1)).toMatchObject({ projectId: 7, specialtyId: 5, customPosition: '', wage: '380', wageEditable: true })
})

const template = { id: 5, name: '主体', contract_template_id: 6, wage_config: [{ work_type_id: 8, work_type_name: '架子工' }] }
const project: QuickEntryProject = { project_id: 7, project_name: '云栖苑', specialties: [template] }
const form = { projectId: 7, specialtyId: 5, positionName: '工人', customPosition: ' ', wage: '', wageEditable: true }
/**
 * `workTypes` is empty, so the trade in the payload can only come from the template.
 */
const job = { companyId: 1, project, template, form, workTypes: [], nodes, picks: [2] }

test('a code names each trade as the registration reads it', () => {
  expect(buildPayload(job)).toMatchObject({ project_id: 7, wage_config: [{ id: 8, name: '架子工' }], targets: [{ org_node_id: 2 }] })
  // Project 0 makes it the company's own code, and node -1 is a place still to be made, so it is
  // sent as a flag with node id 0.
  const own = { project: { ...project, project_id: 0 }, nodes: [{ node_id: -1, is_new_subordinate: 1 }], picks: [-1] }
  const company = buildPayload({ ...job, ...own })
  expect(company).toMatchObject({ entry_org_type: 'company', target_new_subordinate: 1, target_direct_node_id: 0 })
  expect(company).not.toHaveProperty('targets')
})

// Each row spoils one thing in a job that is otherwise complete. The custom position is a single
// space, which is trimmed to nothing; the generic template takes its trades from the job's empty
// list; and "." is not empty, so it gets as far as the check of the wage itself.
test.each([
  [{ project: undefined }, '请先选择项目与用工模版'],
  [{ form: { ...form, positionName: '自定义' } }, '请输入自定义岗位名称'],
  [{ template: { ...template, source_generic_id: 3 } }, '请选择工种'],
  [{ template: { ...template, wage_config: [] } }, '请选择工种'],
  [{ form: { ...form, wageEditable: false } }, '请输入岗位日薪，或勾选「可编辑」'],
  [{ form: { ...form, wage: '.', wageEditable: false } }, '岗位日薪不正确'],
])('%o lacks something', (change, missing) => expect(buildPayload({ ...job, ...change })).toBe(missing))

test('the company\'s legal person approves by themselves, and others are proposed', () => {
  const legal: EntryFlowNode = { key: 'legal', approver_mode: 'auto_legal' }
  const own: EntryFlowNode = { key: '', approver_mode: 'specified' }
  const nodes: EntryFlowNode[] = [{ key: 'superior', approver_mode: 'auto_superior' }, legal, own]
  // `flow.nodes` is the same array as `nodes`, so the moves at the end change both; they have to
  // come after the checks that rely on the order.
  const flow = { nodes, warnings: [], legalSource: 'project', legalName: '陈志远' }
  expect(nodeApproverText(legal, { ...flow, isLegalLocked: true })).toBe('陈志远（项目法人，自动）')
  expect([isPickable(legal, true), isPickable(legal, false)]).toEqual([false, true])
  expect([lacksApprover(legal, true), lacksApprover(own, true)]).toEqual([false, true])
  // The superior comes first but can't be picked, so the legal node is the first to fill.
  expect(nodeToFill({ ...flow, isLegalLocked: false })).toBe(legal)
  expect(nodeToFill({ ...flow, isLegalLocked: true })).toBeUndefined()

  const manager = { id: 2, isUser: 1, position: '常务副总经理' } as OrgNode
  expect(findGeneralManager([{ id: 1, children: [{ id: 3, isUser: 1, position: '会计' }, manager] } as OrgNode])).toBe(manager)
  // Neither of these two moves does anything, as both would touch the first place; only the later
  // move from 1 to 2 swaps nodes.
  moveNode(flow.nodes, 1, -1)
  moveNode(flow.nodes, 0, 1)
  expect(flow.nodes[1]).toBe(legal)
  moveNode(flow.nodes, 1, 1)
  expect(flow.nodes[2]).toBe(legal)
})
