// @vitest-environment node
import { expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'

const { buyer, manager, foreman, worker, financier } = accounts

test('what is in store follows from what came in, went out and came back', async () => {
  const standIn = createStandIn()
  const id = standIn.state.materialRequests[0]!.lines[0]!.id
  const { data } = await standIn.as(manager.phone).get('apply/info', { id })
  // Two lots of 12 and 20, 6 delivered, half a unit left over; what the factory sent has only passed through.
  expect(data).toMatchObject({ repertory: 26.5, uses: [{ num: 6 }], apply: [{ num: 2 }] })
  expect(await standIn.as(worker.phone).get('apply/info', { id })).toMatchObject({ status: 1001 })
  // What is left over costs the project nothing.
  const { data: costs } = await standIn.as(financier.phone).get('materialdealapply/cost', { proid: standIn.state.projects[0]!.id })
  expect(costs).toContainEqual(expect.objectContaining({ child: [
    expect.objectContaining({ ReceiveCount: 5.5, total: 2301.75 }), expect.objectContaining({ ReceiveCount: 2 }),
  ] }))
})

test('only its receiver signs for a delivery, until that is closed', async () => {
  const standIn = createStandIn()
  const { id: sid, lineId: id } = standIn.state.deliveries.at(-1)!
  const sign = (phone: string) => standIn.as(phone).post('apply/receivingadd', { id, sid, type: 1, num: '3', xfileid: [], contents: [] })
  expect(await sign(manager.phone)).toMatchObject({ status: 1001 })
  expect(await sign(foreman.phone)).toMatchObject({ status: 1000 })
  await standIn.as(foreman.phone).post('apply/receivingover', { id, sid, type: 1 })
  expect(await sign(foreman.phone)).toMatchObject({ status: 1001 })
})

test('only who is in turn or looks after materials decides, and nothing goes out that isn\'t there', async () => {
  const standIn = createStandIn()
  const { id } = standIn.state.materialRequests[2]!.lines[1]!
  const [store, site] = [standIn.as(buyer.phone), standIn.as(manager.phone)]
  const agree = { id, status: 1, remark: '' }
  expect(await standIn.as(foreman.phone).post('apply/check', agree)).toMatchObject({ status: 1001 })
  expect(await site.post('apply/savenum', { id, num: '9' })).toMatchObject({ status: 1001 })
  // Who has agreed, but got no further, agrees again; nobody else does.
  expect(await store.post('apply/check', agree)).toMatchObject({ status: 1000 })
  expect(await store.post('apply/check', agree)).toMatchObject({ status: 1000 })
  expect(await site.post('apply/check', agree)).toMatchObject({ status: 1001 })

  const cement = standIn.state.materialRequests[2]!.lines[0]!.id
  await store.post('apply/check', { ...agree, id: cement })
  const { data: lots } = await store.get('apply/repertorylist', { id: cement }) as { data: { id: number }[] }
  const order = { id: cement, receive_userid: 0, total: 1, num_total: 1, wid: lots.map(lot => lot.id), num: [1, 20.01, 0] }
  const moves = standIn.state.stockMoves.length
  expect(await store.post('apply/addgoods', order)).toMatchObject({ status: 1001, message: '库存数量不足' })
  expect(standIn.state.stockMoves).toHaveLength(moves)
})

test('what is bought for a site only passes through the store, and is signed for there', async () => {
  const standIn = createStandIn()
  const { id: aid, site } = standIn.state.purchaseTasks.at(-1)!
  const bought = { aid, num: '14.655', price: '166.67', total: '2500', source: '厂家', support_name: '路边砂场', supplyid: 0, xfileid: [] }
  expect(await standIn.as(foreman.phone).post('buyapply/addbuy', bought)).toMatchObject({ status: 1001 })
  await standIn.as(buyer.phone).post('buyapply/addbuy', bought)

  const { data } = await standIn.as(foreman.phone).get('apply/info', { id: site!.lineId })
  expect(data).toMatchObject({ repertory: 0, apply: [{ num: 14.655 }] })
  const [{ sid }] = (data as { apply: [{ sid: number }] }).apply
  const receipt = { id: site!.lineId, sid, type: 0, num: '15', xfileid: [], contents: [] }
  expect(await standIn.as(foreman.phone).post('apply/receivingadd', receipt)).toMatchObject({ status: 1000 })
  const { typeId: materialtype } = standIn.state.purchases.at(-1)!
  const { data: arrivals } = await standIn.as(buyer.phone).get('repertory/warehouse', { materialtype })
  expect(arrivals).toMatchObject([{ company: '路边砂场', num: 14.655, price: 166.67, total: 2500 }])
  const { data: suppliers } = await standIn.as(buyer.phone).get('materialsupport/getusersupport')
  expect(suppliers).toContainEqual(expect.objectContaining({ Company: '路边砂场' }))
})
