import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { feedback } from '@/kit/feedback'
import { TransportError } from '@/kit/http'
import { goBack, openAddress } from '@/kit/pages'
import { showInPage, settled } from '@/kit/testPage'
import { recordOf } from './answers'
import { copy } from './format'
import { save, saveAndBack } from './saving'
import { useForm, useRecord } from './useRecord'

interface Project {
  name: string
}

/** Runs a composable in a page; the test answers each of its loads. */
async function load<T>(use: (ask: () => Promise<Project>) => T) {
  const answers: ((data: Project | null) => Promise<unknown>)[] = []
  const ask = async () => recordOf(await new Promise<{ status: number; message: string; data: Project | null }>(resolve => {
    answers.push(data => (resolve({ status: 1000, message: '', data }), settled()))
  }))
  let used!: T
  await showInPage({ setup: () => (used = use(ask), () => null) })
  return { ...used, answers }
}

test('the answer to the latest question counts, whichever comes first', async () => {
  const { record, load: loadAgain, answers } = await load(useRecord)
  void loadAgain()
  await answers[1]!({ name: 'new' })
  await answers[0]!({ name: 'old' })
  expect(record.value).toEqual({ name: 'new' })
})

test('nobody waits for an answer that is no longer wanted', async () => {
  const { load: loadAgain, answers } = await load(useRecord)
  void loadAgain()
  await answers[1]!({ name: 'new' })
  expect(feedback.overlay.value).toBeUndefined()
})

test('a success without the record is a failed load; what stands already stays', async () => {
  const { record, hasFailed, load: loadAgain, answers } = await load(useRecord)
  await answers[0]!(null)
  expect(hasFailed.value).toBe(true)
  void loadAgain()
  await answers[1]!({ name: 'there' })
  void loadAgain()
  await answers[2]!(null)
  expect([record.value, hasFailed.value]).toEqual([{ name: 'there' }, false])
})

test('what stands stays usable while it is loaded again, save where it no longer holds', async () => {
  const { load: loadAgain, answers } = await load(useRecord)
  expect(feedback.overlay.value).toBeDefined()
  await answers[0]!({ name: 'there' })
  void loadAgain()
  expect(feedback.overlay.value).toBeUndefined()

  const outdated = await load(ask => useRecord(ask, { dropsOutdated: true }))
  await outdated.answers[0]!({ name: 'there' })
  void outdated.load()
  expect(feedback.overlay.value).toBeDefined()
})

test('whoever comes back sees what holds by now, and keeps what they have ticked where nothing has changed', async () => {
  const { record, answers } = await load(useRecord)
  await answers[0]!({ name: 'there' })
  record.value!.name = 'ticked'
  const comeBack = async () => {
    await openAddress('/pages/other')
    await goBack()
  }
  await comeBack()
  expect(feedback.overlay.value).toBeUndefined()
  await answers[1]!({ name: 'there' })
  expect(record.value!.name).toBe('ticked')
  await comeBack()
  await answers[2]!({ name: 'changed' })
  expect(record.value!.name).toBe('changed')
})

test('a search that gets lost leaves nothing that was found before', async () => {
  const search = ref('')
  const { record, hasFailed, answers } = await load(ask => useRecord(ask, { query: () => ({ search: search.value }) }))
  await answers[0]!({ name: 'everybody' })
  search.value = '王'
  await settled()
  expect(record.value).toBeUndefined()
  await answers[1]!(null)
  expect([record.value, hasFailed.value]).toEqual([undefined, true])
})

test('whoever comes back to a tab finds what stood there, while it is renewed', async () => {
  const tab = ref(0)
  const { record, answers } = await load(ask => useRecord(ask, { query: () => tab.value, keepsEach: true }))
  await answers[0]!({ name: 'first' })
  tab.value = 1
  await settled()
  expect(record.value).toBeUndefined()
  await answers[1]!({ name: 'second' })
  tab.value = 0
  await settled()
  expect([record.value, feedback.overlay.value, answers.length]).toEqual([{ name: 'first' }, undefined, 3])
})

test('a form is loaded once, and nothing is put over what was typed', async () => {
  const { form, load: loadAgain, answers } = await load(useForm)
  void loadAgain()
  await answers[1]!({ name: 'stored' })
  form.value!.name = 'typed'
  void loadAgain()
  await answers[2]?.({ name: 'stored' })
  expect(form.value).toEqual({ name: 'typed' })
})

test('a form that is opened again while it is being saved waits for that', async () => {
  const { answers: earlier } = await load(useForm)
  await earlier[0]!({ name: 'old' })
  let arrive = () => {}
  const saved = save(() => new Promise<void>(resolve => { arrive = resolve }))
  const { form, answers } = await load(useForm)
  expect(answers).toHaveLength(0)
  arrive()
  await saved
  await settled()
  await answers[0]!({ name: 'new' })
  expect(form.value).toEqual({ name: 'new' })
})

/** A form that is open while others write, too. */
async function open(stored: Record<string, unknown>, isTouched = true) {
  const server = { stored }
  const ask = vi.fn(async () => copy(server.stored))
  let used!: ReturnType<typeof useForm<Record<string, unknown>>>
  await showInPage({ setup: () => (used = useForm(ask), () => null) })
  await settled()
  /** What changes before somebody has touched anything is the form's own doing. */
  const touch = () => window.dispatchEvent(new Event('input'))
  if (isTouched) touch()
  const send = vi.fn(async () => { server.stored = copy(used.form.value!) })
  return { form: used.form, server, ask, send, touch, submit: () => saveAndBack(send, undefined, 0) }
}

test('whoever changes one thing changes only that', async () => {
  const { form, server, submit } = await open({ phone: '138', post: '工人' })
  form.value!.post = '班长'
  server.stored.phone = '139'
  await submit()
  expect(server.stored).toEqual({ phone: '139', post: '班长' })
})

test('what the form has filled in by itself is nobody\'s change', async () => {
  const { form, server, touch, submit } = await open({ firm: { id: 1 }, post: '工人' }, false)
  form.value!.firm = { id: 1, staff: [{ id: 7 }] }
  await settled()
  touch()
  form.value!.post = '班长'
  server.stored.firm = { id: 2 }
  await submit()
  expect(server.stored).toEqual({ firm: { id: 2 }, post: '班长' })
})

test('only where both have changed the same somebody is asked, and who leaves that question sends nothing', async () => {
  const { form, server, send, submit } = await open({ money: 100 })
  form.value!.money = 200
  server.stored.money = 300
  const left = submit()
  await settled()
  feedback.sheet.value!.answer(null)
  await expect(left).rejects.toThrow()
  expect([form.value, send.mock.calls]).toEqual([{ money: 200 }, []])

  const sent = submit()
  await settled()
  feedback.sheet.value!.answer(0)
  await sent
  expect(server.stored).toEqual({ money: 200 })
})

test("one's own first try is no colleague's change", async () => {
  const { form, server, send, submit } = await open({ money: 100, remark: '' })
  form.value!.money = 200
  send.mockImplementationOnce(async () => {
    server.stored = copy(form.value!)
    throw new TransportError('lost')
  })
  await expect(submit()).rejects.toThrow('lost')
  form.value!.money = 250
  await submit()
  expect(server.stored.money).toBe(250)
})

test('what can\'t be read again is neither lost nor put back', async () => {
  const { form, ask, server, send, submit } = await open({ money: 100, remark: '' })
  form.value!.money = 200
  server.stored.remark = 'x'
  ask.mockRejectedValueOnce(new TransportError('lost'))
  await expect(submit()).rejects.toThrow('lost')
  expect([form.value!.money, send.mock.calls]).toEqual([200, []])

  ask.mockRejectedValueOnce('记录不存在')
  const refused = submit()
  await settled()
  expect(feedback.modals.value[0]!.text).toContain('记录不存在')
  feedback.modals.value[0]!.answer(true)
  await expect(refused).rejects.toBe('记录不存在')

  await submit()
  expect(server.stored).toEqual({ money: 200, remark: 'x' })
})
