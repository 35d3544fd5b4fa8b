// @vitest-environment node
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { accounts } from './accounts'
import { createStandIn } from './app'

const standIn = createStandIn()
let server: Awaited<ReturnType<typeof standIn.listen>>
beforeAll(async () => { server = await standIn.listen() })
afterAll(() => server.close())
beforeEach(() => standIn.reset())

const appInfo = () => fetch(`${server.address}/api/message/appInfo`)
const worker = () => standIn.as(accounts.worker.phone)

test('refuses as often as asked, then answers again', async () => {
  standIn.fail('message/appInfo', '系统维护中', 2)
  expect(await worker().get('message/appInfo')).toEqual({ status: 1001, message: '系统维护中' })
  expect(await worker().get('message/appInfo')).toMatchObject({ status: 1001 })
  expect(await worker().get('message/appInfo')).toMatchObject({ status: 1000 })
  expect(standIn.sent('message/appInfo')).toHaveLength(3)
})

test('breaks answers and connections', async () => {
  standIn.fail('message/appInfo', { httpStatus: 500, body: '<html>' })
  const broken = await appInfo()
  expect([broken.status, await broken.text()]).toEqual([500, '<html>'])

  standIn.fail('message/appInfo', { isLost: true })
  await expect(appInfo()).rejects.toThrow()
  standIn.fail('message/appInfo', { isLost: true })
  await expect(worker().get('message/appInfo')).rejects.toThrow()
})

test('loses the answer of an operation that has run', async () => {
  standIn.fail('v2/app/serviceOrder/storeFeedback', { isLost: 'answer' })
  const before = standIn.state.feedback.length
  await expect(worker().post('v2/app/serviceOrder/storeFeedback', { type_name: '建议', content: '食堂早点开门' })).rejects.toThrow()
  expect(standIn.state.feedback).toHaveLength(before + 1)
})

test('holds an answer back until the test lets it go', async () => {
  let letGo = () => {}
  standIn.fail('message/appInfo', { delay: new Promise<void>(resolve => { letGo = resolve }) })
  const order: string[] = []
  const first = worker().get('message/appInfo').then(() => order.push('first'))
  await worker().get('message/appInfo').then(() => order.push('second'))
  letGo()
  await first
  expect(order).toEqual(['second', 'first'])
})
