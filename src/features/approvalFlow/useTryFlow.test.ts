import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { api } from '@/common/api'
import { feedback } from '@/kit/feedback'
import { openAddress, thisPage } from '@/kit/pages'
import { settled, showInPage } from '@/kit/testPage'
import { ApprovalFlowType } from './tryFlow'
import { useTryFlow } from './useTryFlow'

vi.mock('@/common/api', () => ({ api: { orgTryFlowApprover: vi.fn() } }))

/** Answers the previews, in whichever order: with one approver who is known already. */
let answers: ((flow: number) => void)[]
beforeEach(() => {
  answers = []
  vi.mocked(api.orgTryFlowApprover).mockImplementation(() => new Promise(resolve => {
    answers.push(flow => resolve({
      status: 1000, message: '', data: { try_flowid: flow, list: [{ mark: 2, id: flow, u_list: [{ id: 1, name: '周敏' }] }] },
    } as never))
  }))
})

async function onPage<T>(use: () => T) {
  let used!: T
  await showInPage({ setup: () => (used = use(), () => null) })
  return used
}

it('shows and sends the flow of the newest preview only', async () => {
  const day = ref(0)
  const flow = await onPage(() => useTryFlow(ApprovalFlowType.leave, () => day.value > 0 && { day: day.value }))
  expect(answers).toHaveLength(0)

  day.value = 1
  await nextTick()
  answers[0]!(71)
  await settled()
  expect(flow.list).toMatchObject([{ id: 71 }])

  day.value = 5
  await nextTick()
  expect([flow.list, flow.tryFlowid]).toEqual([[], ''])
  const sent = flow.toSend()
  day.value = 6
  await nextTick()
  answers[2]!(73)
  await settled()
  answers[1]!(72)
  expect(await sent).toMatchObject({ try_flowid: 73, approval: [{ id: 73 }] })
})

it('holds back a request without a flow id, save for a cancellation that has nodes', async () => {
  const { leave, leaveCancellation } = ApprovalFlowType
  const flows = await onPage(() => [leave, leaveCancellation].map(type => useTryFlow(type, () => ({}))))
  await settled()
  for (const answer of answers) answer(0)
  const [asked, cancelled] = await Promise.all(flows.map(flow => flow.toSend()))
  expect([asked, cancelled?.approval]).toMatchObject([undefined, [{ mark: 2 }]])
})

it('asks again for a flow that didn\'t come, when the request is to be sent', async () => {
  vi.mocked(api.orgTryFlowApprover).mockRejectedValueOnce('').mockRejectedValueOnce('')
  const flow = await onPage(() => useTryFlow(ApprovalFlowType.overtime, () => ({})))
  await settled()
  expect(flow.hasFailed).toBe(true)
  // One that is lost again isn't one that nobody has set up.
  const said = feedback.toasts.value
  expect(await flow.toSend()).toBeUndefined()
  expect(feedback.toasts.value).toBe(said)
  const sent = flow.toSend()
  await settled()
  answers[0]!(71)
  expect(await sent).toMatchObject({ try_flowid: 71 })
})

it('looks again after a refused request, and keeps what was chosen unless the flow has changed', async () => {
  const flow = await onPage(() => useTryFlow(ApprovalFlowType.leave, () => ({})))
  await settled()
  answers[0]!(71)
  await settled()
  flow.choose([{ ...flow.list[0]!, u_list: [{ id: 2, name: '何静' }] }])
  for (const [now, approver] of [[71, '何静'], [72, '周敏']] as const) {
    thisPage().isOutdated()
    answers.at(-1)!(now)
    await settled()
    expect(flow.list).toMatchObject([{ u_list: [{ name: approver }] }])
  }
})

it('keeps who was chosen when a request of another size takes the same way', async () => {
  const day = ref(1)
  const flow = await onPage(() => useTryFlow(ApprovalFlowType.leave, () => ({ day: day.value })))
  await settled()
  answers[0]!(71)
  await settled()
  flow.choose([{ ...flow.list[0]!, u_list: [{ id: 2, name: '何静' }] }])
  for (const [way, approver] of [[72, '周敏'], [71, '何静']] as const) {
    day.value++
    await settled()
    answers.at(-1)!(way)
    await settled()
    expect(flow.list).toMatchObject([{ id: way, u_list: [{ name: approver }] }])
  }
})

it('asks again for a flow that nobody had set up, when the request is to be sent', async () => {
  const flow = await onPage(() => useTryFlow(ApprovalFlowType.leave, () => ({})))
  await settled()
  answers[0]!(0)
  await settled()
  expect(flow.isMissing).toBe(true)
  const sent = flow.toSend()
  await settled()
  answers[1]!(71)
  expect(await sent).toMatchObject({ try_flowid: 71 })
})

it('sends nothing for somebody who has left the form while it was waiting', async () => {
  const form = effectScope()
  const flow = await onPage(() => form.run(() => useTryFlow(ApprovalFlowType.leave, () => ({})))!)
  const sent = flow.toSend()
  await openAddress('/pages/other')
  form.stop()
  answers[0]!(71)
  expect(await sent).toBeUndefined()
})
