import { beforeEach, expect, test, vi } from 'vitest'
import { feedback } from '@/kit/feedback'
import { TransportError } from '@/kit/http'
import { goBack, onShowRefresh, openAddress } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { showInPage } from '@/kit/testPage'
import { addOnce, deleteOnce, save, saveAndBack, sentFrom } from './saving'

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

test('after a lost answer it looks first whether the record is there', async () => {
  const kept: string[] = []
  let how = ''
  const add = addOnce(async (name: string) => {
    if (how !== 'lost on the way') kept.push(name)
    if (how) throw how === 'refused' ? how : new TransportError(how)
    return 'added'
  }, async name => kept.includes(name))

  how = 'answer lost'
  await expect(add('a')).rejects.toThrow()
  expect(await add('a')).toBe(true)
  how = 'lost on the way'
  await expect(add('b')).rejects.toThrow()
  how = ''
  expect(await add('b')).toBe('added')
  // Whoever asks for the same once more means it.
  expect(await add('b')).toBe('added')
  expect(kept).toEqual(['a', 'b', 'b'])
})

test('where nothing can tell whether a record is there, the user can say whether to send it again', async () => {
  const add = addOnce(send)
  const first = save(add)
  answers.pop()!.fail(new TransportError('timeout'))
  await expect(first).rejects.toThrow()
  const second = save(add)
  expect([feedback.modals.value.length, feedback.overlay.value]).toEqual([1, undefined])
  feedback.modals.value[0]!.answer(true)
  await vi.waitFor(() => answers.pop()!.succeed())
  await second
})

test('also after a restart it is looked first whether something has arrived, but not for the next user', async () => {
  const found = vi.fn(async () => 'found')
  void addOnce(send)()
  // What an app that starts knows is in the storage alone.
  expect(await addOnce(send, found)()).toBe('found')

  void addOnce(send)()
  storage.keepOnly([])
  const next = addOnce(send, found)()
  answers.pop()!.succeed()
  await next
  expect(found).toHaveBeenCalledOnce()
})

test('what is gone is deleted, whatever became of the answer', async () => {
  const lost = () => Promise.reject(new TransportError('lost'))
  expect(await deleteOnce(lost(), async () => false)).toBeUndefined()
  await expect(deleteOnce(lost(), async () => true)).rejects.toThrow('lost')
})
