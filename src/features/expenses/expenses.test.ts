import { expect, it } from 'vitest'
import { actionFor, officeRows, sumOf } from './expenses'

it('adds up amounts that came as texts', () => {
  expect(sumOf([{ total: '12.50' }, { total: 3 }, { total: '' }])).toBe('15.50')
  expect(sumOf([])).toBe('0.00')
})

it.each([
  ['上级领导处理中', '1', 5, {}, '审批'],
  ['上级领导处理中', '2', 7, {}, undefined],
  ['总经理处理中', '1', 7, {}, '审批'],
  ['总经理处理中', '2', 7, {}, '审批'],
  ['总经理处理中', '1', 5, {}, undefined],
  ['总经理处理中', '1', 5, { finance_status: 2 }, '驳回'],
  ['总经理处理中', '2', 5, { finance_status: 2 }, undefined],
  ['财务处理中', 2, 5, {}, '审批'],
  ['财务处理中', 1, 7, {}, undefined],
  ['已通过', 1, 7, {}, undefined],
])('at "%s", opened for office %s by user %s: %o', (statusname, office, user, more, action) => {
  expect(actionFor({ statusname, manager_userid: '7', ...more }, office, user)).toBe(action)
})

it.each([
  [[1, 0, 0], ['（已通过）', '（审批处理中...）', undefined]],
  [[2, 0], ['（已拒绝）', undefined]],
  [['1', '3', '0'], ['（已通过）', '（已驳回）', '（审批处理中...）']],
])('of the steps %o only those that were reached say how they stand', (statuses, texts) => {
  const rows = officeRows({ examine: statuses.map(status => ({ status, remark: '好' })) })
  expect(rows.slice(1).map(({ status }) => status?.text)).toEqual(texts)
  expect(rows.slice(1).map(({ opinion }) => opinion)).toEqual(statuses.map(status => (Number(status) ? '好' : undefined)))
})
