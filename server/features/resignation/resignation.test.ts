// @vitest-environment node
import { expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'
import { userByPhone } from '../account/people'
import { stepInTurn } from '../approvalFlow/requests'

/**
 * These accounts give the phone numbers by which callers sign in and users are looked up; the ids
 * are read from the state of each test.
 */
const { administrator, manager, buyer, foreman, worker } = accounts

type Caller = ReturnType<ReturnType<typeof createStandIn>['as']>

// The administrator acts for two people who have left: a leave request that waited for the manager
// gets decided, and a purchase that was the buyer's goes to the foreman.
test('what waited for somebody who has left is decided and bought by others', async () => {
  const standIn = createStandIn()
  const { state } = standIn
  const office = standIn.as(administrator.phone)
  // These are user ids, which user/modifyleave and the purchase take. Approval steps name a person
  // instead, hence the separate personId on the next line.
  const [managerId, buyerId, foremanId] = [manager, buyer, foreman].map(({ phone }) => userByPhone(state, phone)!.id)
  const { personId } = userByPhone(state, manager.phone)!
  // Picked while the manager is still employed, as a request whose current step waits for exactly
  // this person.
  const request = state.requests.find(request => request.kind.name === '请假' && stepInTurn(request)?.approverId === personId)!
  const task = state.purchaseTasks.find(({ site }) => site)!
  const line = task.site!.lineId
  expect(await office.get('apply/info', { id: line })).toMatchObject({ data: { buyapply: [{ buyname: buyer.name }] } })

  // Also chosen before anybody leaves: a contract that is signed but has no decision yet.
  const contract = state.labourContracts.find(({ signature, decision }) => signature && !decision)!
  for (const id of [managerId, buyerId]) expect(await office.post('user/modifyleave', { id })).toMatchObject({ status: 1000 })
  const decision = { list: [{ try_recordid: request.recordId }], status: 1, reason: '' }
  expect(await office.post('v5/org-try-record/status', decision)).toMatchObject({ status: 1000 })
  const signed = { type: 1, xfileid: state.files[0]!.id }
  expect(await office.post(`v2/covenant/leaderAuditContract/${contract.id}`, signed)).toMatchObject({ status: 1000 })
  // The buyer's entry has gone with the buyer, so the line can be given to somebody else.
  expect(await office.get('apply/info', { id: line })).toMatchObject({ data: { buyapply: [] } })
  const purchase = { aid: line, num: task.num, buy_userid: foremanId, receive_userid: foremanId }
  expect(await office.post('apply/addbuyapply', purchase)).toMatchObject({ status: 1000 })
  expect(await office.get('apply/info', { id: line })).toMatchObject({ data: { buyapply: [{ buyname: foreman.name }] } })
})

test('claims of somebody who has left go on waiting, and the head of the site signs for their material', async () => {
  const standIn = createStandIn()
  const { state } = standIn
  // The cast tells the compiler that both callers are there, since map only promises an array of
  // some length.
  const [office, site] = [administrator, manager].map(({ phone }) => standIn.as(phone)) as [Caller, Caller]
  const claims = async () => (await site.post<{ approval_count: number }>('v5/approval/count')).data.approval_count
  const before = await claims()
  for (const { phone } of [worker, foreman]) {
    expect(await office.post('user/modifyleave', { id: userByPhone(state, phone)!.id, is_confirm: 1 })).toMatchObject({ status: 1000 })
  }
  // Without this check, two counts of zero would pass the comparison below.
  expect(before).toBeGreaterThan(0)
  expect(await claims()).toBe(before)

  // The delivery's own id travels as sid and its lineId as id, the names under which
  // apply/receivingadd is sent them.
  const { id: sid, lineId: id } = state.deliveries.at(-1)!
  const { data: coming } = await site.get<{ detail: { id: number }[] }[]>('apply/receiving')
  expect(coming.flatMap(({ detail }) => detail.map(line => line.id))).toContain(id)
  expect(await site.post('apply/receivingadd', { id, sid, type: 1, num: '3', xfileid: [], contents: [] })).toMatchObject({ status: 1000 })
})
