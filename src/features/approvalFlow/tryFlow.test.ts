import { expect, it } from 'vitest'
import { exceptApprovers, foldFlow, missingChoice, withCopyRows, type TryFlowNode } from './tryFlow'

const person = (id: number) => ({ id, name: `${id}号` })

/** As the server sends it: the second approver's copies go to one person, who is only proposed. */
const preview = (): TryFlowNode[] => [
  { mark: 1, id: 10, u_list: person(1) },
  { mark: 2, id: 11, u_list: [person(2)], is_send: 0 },
  { mark: 2, id: 12, u_list: null, is_send: 1, send_list: [person(3)], is_required: 1, try_flowid: 7 },
  { mark: 3, id: 13 },
]

it('lets the applicant choose who gets copies after the node that sends them, and sends the choice with that node', () => {
  const rows = withCopyRows(preview())
  expect(rows[3]).toEqual({ mark: 4, u_list: [person(3)], try_flowid: 7, try_nodeid: 12, is_required: 1 })

  const edited = rows.map(row => (row.mark === 4 ? { ...row, u_list: [person(4), person(5)] } : row))
  const sent = preview()
  sent[2]!.send_list = [person(4), person(5)]
  expect(foldFlow(edited)).toEqual(sent)
})

it('offers nobody a copy of what they approve', () => {
  const chosen = [{ mark: 2, u_list: [person(1)] }, { mark: 4, u_list: [person(2)] }]
  expect(exceptApprovers([{ id: '1', name: '1号' }, person(2), person(3)], chosen)).toEqual([person(2), person(3)])
})

it.each([
  [[1], [1], undefined],
  [[], [1, 2], '请选择审批人'],
  [[1, 2], [], '审批人只能选择一个'],
])('with %j and %j as approvers says %s', (first, second, expected) => {
  const nodes = [first, second].map(ids => ({ mark: 2, u_list: ids.map(person) }))
  expect(missingChoice([{ mark: 1, u_list: person(9) }, ...nodes, { mark: 3 }])).toBe(expected)
})
