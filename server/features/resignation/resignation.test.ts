// @vitest-environment node
import { expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'
import { userByPhone } from '../account/people'
import { stepInTurn } from '../approvalFlow/requests'

const { administrator, manager, buyer, foreman } = accounts

test('what waited for somebody who has left is decided and bought by others', async () => {
  const standIn = createStandIn()
  const { state } = standIn
  const office = standIn.as(administrator.phone)
  const [managerId, buyerId, foremanId] = [manager, buyer, foreman].map(({ phone }) => userByPhone(state, phone)!.id)
  const { personId } = userByPhone(state, manager.phone)!
  const request = state.requests.find(request => request.kind.name === '请假' && stepInTurn(request)?.approverId === personId)!
  const task = state.purchaseTasks.find(({ site }) => site)!
  const line = task.site!.lineId
  expect(await office.get('apply/info', { id: line })).toMatchObject({ data: { buyapply: [{ buyname: buyer.name }] } })

  for (const id of [managerId, buyerId]) expect(await office.post('user/modifyleave', { id })).toMatchObject({ status: 1000 })
  const decision = { list: [{ try_recordid: request.recordId }], status: 1, reason: '' }
  expect(await office.post('v5/org-try-record/status', decision)).toMatchObject({ status: 1000 })
  expect(await office.get('apply/info', { id: line })).toMatchObject({ data: { buyapply: [] } })
  const purchase = { aid: line, num: task.num, buy_userid: foremanId, receive_userid: foremanId }
  expect(await office.post('apply/addbuyapply', purchase)).toMatchObject({ status: 1000 })
  expect(await office.get('apply/info', { id: line })).toMatchObject({ data: { buyapply: [{ buyname: foreman.name }] } })
})
