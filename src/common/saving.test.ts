import { beforeEach, expect, test, vi } from 'vitest'
import { feedback } from '@/kit/feedback'
import { TransportError } from '@/kit/http'
import { goBack, onShowRefresh, openAddress } from '@/kit/pages'
import { showInPage } from '@/kit/testPage'
import { deleteOnce, save, saveAndBack, sentFrom } from './saving'

/** Saves that the test answers, and how often their page has loaded. */
let loads: number
let answers: { succeed: () => void; fail: (reason: unknown) => void }[]
const send = () => new Promise<void>((succeed, fail) => { answers.push({ succeed, fail }) })

beforeEach(async () => {
  loads = 0
  answers = []
  await showInPage({ setup: () => (onShowRefresh(() => { loads++ }), () => null) })
})

test('a page that stays loads again after a save, however it ended', async () => {
  const saved = save(send)
  expect(loads).toBe(1)
  answers[0]!.succeed()
  await saved
  expect(loads).toBe(2)

  const refused = save(send)
  answers[1]!.fail('已审批完毕')
  await expect(refused).rejects.toBe('已审批完毕')
  expect(loads).toBe(3)
})

test('whoever goes back while a form is being saved sees what came of it, once', async () => {
  for (const end of ['succeed', 'fail'] as const) {
    loads = 0
    await openAddress('/pages/other')
    const saved = saveAndBack(send, '保存成功', 0).catch(() => {})
    await goBack()
    expect(loads).toBe(0)
    answers.pop()![end]('')
    await saved
    expect(loads).toBe(1)
  }
})

test('what was saved can be read also where the page goes soon, and the one below takes taps at once', async () => {
  await openAddress('/pages/other')
  const saved = saveAndBack(send, '修改成功！', 100)
  answers[0]!.succeed()
  await vi.waitFor(() => expect(feedback.isMasked.value).toBe(true))
  await saved
  expect(feedback.toasts.value.map(({ text }) => text)).toContain('修改成功！')
  expect(feedback.isMasked.value).toBe(false)
})

test('a page that opens anew knows of all that its route has sent before, whichever answer comes first', async () => {
  const saved = []
  for (let count = 0; count < 2; count++) {
    await openAddress('/pages/other')
    saved.push(saveAndBack(send, undefined, 0))
    await goBack()
  }
  const [first, second] = answers
  const settled = vi.fn()
  void sentFrom('pages/other')?.then(settled)
  second!.succeed()
  await saved[1]
  expect(sentFrom('pages/other')).toBeDefined()
  expect(settled).not.toHaveBeenCalled()
  first!.succeed()
  await saved[0]
  await vi.waitFor(() => expect(settled).toHaveBeenCalled())
  expect(sentFrom('pages/other')).toBeUndefined()
})

test('what is gone is deleted, whatever became of the answer', async () => {
  const lost = () => Promise.reject(new TransportError('lost'))
  expect(await deleteOnce(lost(), async () => false)).toBeUndefined()
  await expect(deleteOnce(lost(), async () => true)).rejects.toThrow('lost')
})
