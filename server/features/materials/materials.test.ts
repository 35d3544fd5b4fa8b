// @vitest-environment node
import { expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'

const { manager, foreman, worker } = accounts

test('what is in store follows from what came in, went out and came back', async () => {
  const standIn = createStandIn()
  const id = standIn.state.materialRequests[0]!.lines[0]!.id
  const { data } = await standIn.as(manager.phone).get('apply/info', { id })
  // Two lots of 12 and 20, 6 delivered, half a unit left over; what the factory sent has only passed through.
  expect(data).toMatchObject({ repertory: 26.5, uses: [{ num: 6 }], apply: [{ num: 2 }] })
  expect(await standIn.as(worker.phone).get('apply/info', { id })).toMatchObject({ status: 1001 })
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
