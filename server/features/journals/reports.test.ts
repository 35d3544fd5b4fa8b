// @vitest-environment node
import { expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'

const standIn = createStandIn()
const [foreman, manager, worker] = [accounts.foreman, accounts.manager, accounts.worker].map(({ phone }) => standIn.as(phone)) as
  [Caller, Caller, Caller]
type Caller = ReturnType<typeof standIn.as>

test('a report covers one period, and goes to whom it is sent', async () => {
  const { data: weeks } = await foreman.get<object[]>('workreport/getyearmonet', { type: 1, year: '2027-02' })
  expect(weeks.at(-1)).toEqual({ starttime: '2027-02-22', endtime: '2027-02-28' })

  const proid = standIn.state.projects[0]!.id
  const { data: { managerid } } = await foreman.get<{ managerid: number }>('signed/getmanager', { proid })
  const none = { contentfiles: [], contentfiledata: [], finishfiles: [], finishfiledata: [], questionfiles: [], questionfiledata: [] }
  const period = { type: 1, cycle: '2027-02', cyclenumber: 4, ...weeks.at(-1) }
  const written = { proid, ...period, content: '三层放线', ...none, receiver_user_id: managerid }
  expect(await foreman.post('workreport/add', { ...written, cycle: '2027-' })).toMatchObject({ status: 1001 })
  expect(await foreman.post('workreport/add', { ...written, cyclenumber: 5 })).toMatchObject({ status: 1001 })
  const { data: { id } } = await foreman.post<{ id: number }>('workreport/add', written)

  expect(standIn.state.messages.at(-1)).toMatchObject({ personId: managerid, type: 34, sendId: id })
  expect(await manager.post('v2/workreport/one', { id })).toMatchObject({ data: { content: '三层放线', receiver_user: { name: '周敏' } } })
  expect(await worker.post('v2/workreport/one', { id })).toMatchObject({ status: 1001 })
  expect(await manager.post('workreport/save', { ...written, id })).toMatchObject({ status: 1001 })
})
