import { expect, test } from 'vitest'
import { ref } from 'vue'
import { feedback } from '@/kit/feedback'
import { showInPage, settled } from '@/kit/testPage'
import { recordOf } from './answers'
import { save } from './saving'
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
