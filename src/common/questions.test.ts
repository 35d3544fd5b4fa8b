import { expect, test } from 'vitest'
import { feedback } from '@/kit/feedback'
import { settled } from '@/kit/testPage'
import { confirmLoop } from './questions'

/** Sends through the loop; the server's messages ask again as long as there are any. */
function dismiss(question: string, messages: string[]) {
  const sent: number[] = []
  const done = confirmLoop(question, async is_confirm => {
    sent.push(is_confirm)
    const message = messages.shift()
    return { status: 1000, message: message ?? '操作成功', data: message === undefined ? null : { is_confirm: 1 } }
  })
  return { sent, done }
}

async function answer(confirmed: boolean) {
  await settled()
  const modal = feedback.modals.value.at(-1)!
  modal.answer(confirmed)
  return modal.text
}

test('asks again with what the server says, until it is content', async () => {
  const { sent, done } = dismiss('确定要解雇吗？', ['还有待审批的请假', ''])
  expect([await answer(true), await answer(true), await answer(true)]).toEqual(['确定要解雇吗？', '还有待审批的请假', '确定要解雇吗？'])
  expect(await done).toMatchObject({ data: null })
  expect(sent).toEqual([0, 1, 1])
})

test('sends nothing more once the user has cancelled, and nothing unasked a second time', async () => {
  const { sent, done } = dismiss('', [''])
  expect(await answer(false)).toBe('确定要继续吗？')
  expect(await done).toBeUndefined()
  expect(sent).toEqual([0])
})
