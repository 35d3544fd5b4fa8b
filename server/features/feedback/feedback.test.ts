// @vitest-environment node
import { expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'

const standIn = createStandIn()
const administrator = () => standIn.as(accounts.administrator.phone)
const manager = () => standIn.as(accounts.manager.phone)
const worker = () => standIn.as(accounts.worker.phone)

test('feedback comes in pages and is answered once, by the administrator', async () => {
  const list = 'v2/app/serviceOrder/feedback'
  await worker().post('v2/app/serviceOrder/storeFeedback', { type_name: '其他', content: '谢谢', xfileid: [] })
  const first = await worker().post<{ id: number; status_name: string }[]>(list, { pagenum: 1, pagesize: 15 })
  expect([first.data.length, first.count]).toEqual([15, 21])
  expect((await worker().post<unknown[]>(list, { pagenum: 2, pagesize: 15 })).data).toHaveLength(6)
  expect((await manager().post(list)).data).toEqual([])

  const { id } = first.data[0]!
  const answer = { id, content: '不客气', xfileid: [] }
  expect(await worker().post('v2/app/serviceOrder/upFeedback', answer)).toMatchObject({ status: 1001 })
  expect(await manager().post('v2/app/serviceOrder/managerFeedback')).toMatchObject({ status: 1001 })
  expect(await administrator().post('v2/app/serviceOrder/managerFeedback')).toMatchObject({ count: 21 })
  expect(await administrator().post('v2/app/serviceOrder/upFeedback', answer)).toMatchObject({ status: 1000 })
  expect(await administrator().post('v2/app/serviceOrder/upFeedback', answer)).toMatchObject({ status: 1001 })
  expect(await worker().post('v2/app/serviceOrder/feedbackInfo', { id }))
    .toMatchObject({ data: { status: 1, status_name: '已回复', feedback_content: '不客气', is_manager: 0 } })
})
