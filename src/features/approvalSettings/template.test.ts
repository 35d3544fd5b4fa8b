import { describe, expect, it } from 'vitest'
import type { OrgNode } from '@/features/organisation/orgNode'
import { cardsOf, emptySteps, type Card } from './cards'
import { approversText, readCopies } from './staffList'
import { TryTemplateArea, type TryFlowTemplateNode } from './template'
import { addTreeOriginId, findNodesByIdList, getNodeIdsByOriginIdList, treeToTwoDimensional } from './util'

const { condition, applicant, approver, end } = TryTemplateArea

/** A branch as the server nests it. */
const branch = (try_flowid: number, nodes: TryFlowTemplateNode[]) => {
  const [root] = nodes.reduceRight<TryFlowTemplateNode[]>((children, node) => [{ ...node, children }], [])
  return { ...root!, try_flowid }
}
const ming = { id: 5, name: '周敏' }

const template = () => [
  branch(71, [
    { id: 1, area: condition, share_name: '小于3天', priority: 1 },
    { id: 2, area: applicant, share_name: '员工' },
    { id: 3, area: approver, share_name: '班长', send_list: { id: 30, is_point: 1, staff_list: { u_list: [ming] } } },
    { id: 4, area: approver, share_name: '隐藏', is_close: 1, send_list: { id: 40, approver_type: 1 } },
    { id: 5, area: approver, share_name: '经理', approver_type: 0, try_flowid: 99 },
    { id: 6, area: end },
  ]),
  branch(72, [{ id: 7, area: condition, priority: 2 }, { id: 8, area: end }]),
]

describe('the cards of a template', () => {
  it('stand in one column for each branch, with who gets copies after their node, and without what is hidden', () => {
    const [first, second] = cardsOf(treeToTwoDimensional(template()))
    expect(first!.map(({ title, text, canGrow }) => [title, text, canGrow])).toEqual([
      ['优先级1', '小于3天', false], ['申请人', '员工', true], ['审批人', '班长', false], ['抄送人', '周敏', true],
      ['审批人', '经理(未设置)', true], ['流程结束', '', true],
    ])
    expect(second!.map(({ title }) => title)).toEqual(['优先级2', '流程结束'])
  })

  it('belong to the branch of the node above them, unless they name another', () => {
    const [entries] = treeToTwoDimensional(template())
    expect(entries!.map(({ try_flowid }) => try_flowid)).toEqual([71, 71, 71, 71, 71, 71, 99, 99])
  })

  it('can pass whatever stands between the applicant and the end', () => {
    const [first] = cardsOf(treeToTwoDimensional(template()))
    const movesOf = (card: Card) => card.actions.filter(({ step, isPossible }) => step && isPossible).map(({ text }) => text + card.text)
    expect(first!.flatMap(movesOf)).toEqual(['下移班长', '上移经理(未设置)'])
  })

  it('let a branch be deleted while there is another', () => {
    const deletable = (columns: TryFlowTemplateNode[]) => cardsOf(treeToTwoDimensional(columns)).map(([head]) => head!.actions.length)
    expect([deletable(template()), deletable(template().slice(1))]).toEqual([[1, 1], [0]])
  })
})

it('names the steps that nobody could approve, unless they are hidden', () => {
  const step = (name: string, more: Partial<TryFlowTemplateNode>) => ({ id: 8, area: approver, name, ...more })
  const steps = branch(73, [
    step('班长', { approver_type: 1 }),
    step('会计', { approver_type: 2, staff_list: { id: 1, u_list: [] } }),
    step('经理', { approver_type: 2, staff_list: { id: 1, u_list: [ming] } }),
    step('隐藏', { approver_type: 0, is_close: 1 }),
    step('出纳', { approver_type: 0 }),
  ])
  expect(emptySteps(treeToTwoDimensional([steps]))).toEqual(['会计', '出纳'])
  expect(emptySteps(treeToTwoDimensional([branch(74, [{ id: 9, area: end }]), steps]))).toEqual(['会计（优先级2）', '出纳（优先级2）'])
})

describe('who approves and who gets copies', () => {
  const people = (...names: string[]) => names.map((name, id) => ({ id, name }))

  it.each([
    [0, people(), '(未设置)'],
    [1, people(), ''],
    [2, people(), '(未设置)'],
    [2, people('周敏'), '(周敏)'],
    [2, people('周敏', '李大山'), '(已指定2人)'],
    [3, people('会计'), '(已指定职位)'],
    [3, people(), '(未设置)'],
  ])('approvers set by way %i among %j: %s', (approver_type, u_list, text) => {
    expect(approversText({ id: 1, area: approver, approver_type, staff_list: { u_list } })).toBe(text)
  })

  it.each([
    [{ approver_type: 1, type: 1 }, people('周敏'), '系统默认'],
    [{ type: 1, is_point: 1 }, people('会计'), '指定职位(会计)'],
    [{ approver_type: 3 }, people(), '已指定职位'],
    [{ is_point: 1 }, people('周敏', '李大山'), '已指定2人'],
    [{ approver_type: 2 }, people(), ''],
    [{}, people('周敏'), ''],
  ])('copies set as %j among %j: %s', (how, u_list, text) => {
    expect(readCopies({ id: 1, ...how, u_list }).share_name).toBe(text)
  })
})

it('finds people by the number under which the server knows them, wherever they stand', () => {
  const person = (id: number, org_self_person_id: number): OrgNode => ({ id, pid: 1, name: '', isUser: 1, org_self_person_id })
  const tree = addTreeOriginId([[], [[{ id: 1, pid: 0, name: '', children: [person(2, 5), person(3, 1)] }], null], person(4, 5)])
  expect(getNodeIdsByOriginIdList(tree, ['5'])).toEqual([2, 4])
  expect(findNodesByIdList(tree, [4, 2]).map(({ originId }) => originId)).toEqual([5, 5])
})
