import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick, reactive } from 'vue'
import { addOnce } from '@/common/addOnce'
import { save } from '@/common/saving'
import { wait } from '@/common/timing'
import type { MediaItem } from '@/components/upload/mediaItem'
import { feedback } from '@/kit/feedback'
import { fileSize } from '@/kit/files'
import { TransportError } from '@/kit/http'
import { goBack, openAddress } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { settled, showInPage } from '@/kit/testPage'
import { ownDraft, useDraft } from './useDraft'

vi.mock('@/kit/files', async original => ({ ...await original<object>(), fileSize: vi.fn(async () => 1) }))

/** Opens the form on its page, as the person with this number. */
async function open(person = 7, options?: () => Parameters<typeof useDraft>[2]) {
  storage.set('info', { org_self_person_id: person })
  const page = {} as { form: ReturnType<typeof begin>; draft: ReturnType<typeof useDraft> }
  const begin = () => reactive({ text: '', rows: [{ photos: [] as MediaItem[] }] })
  await showInPage({
    setup() {
      page.form = begin()
      page.draft = useDraft('journal', page.form, options?.())
      return () => null
    },
  })
  return page
}
/** Another page covers it, as a phone call does. */
async function interrupt() {
  await nextTick()
  await openAddress('/pages/other')
  await settled()
}

beforeEach(() => {
  // The form alone is open.
  sessionStorage.clear()
  window.history.replaceState(null, '', '#')
  storage.remove('journal')
})

test('what was written outlasts an interruption, without the photos that are lost, and reaches nobody else', async () => {
  const { form } = await open()
  form.text = '三层浇筑'
  form.rows[0]!.photos.push({ url: 'saved:/a.jpg' }, { url: 'saved:/b.jpg' })
  await interrupt()

  expect((await open(8)).form.text).toBe('')
  vi.mocked(fileSize).mockImplementation(async path => {
    if (path === 'saved:/a.jpg') throw new Error('no such file')
    return 1
  })
  const again = await open()
  await settled()
  expect(again.form).toEqual({ text: '三层浇筑', rows: [{ photos: [{ url: 'saved:/b.jpg' }] }] })
})

test('whoever comes back while a form is being sent begins the next one, unless it fails', async () => {
  for (const isKept of [true, false]) {
    const { form, draft } = await open()
    form.text = '水泥'
    await nextTick()
    let end!: (failure?: Error) => void
    const sending = save(() => new Promise<void>((succeed, fail) => {
      end = failure => (failure ? fail(failure) : succeed())
    }).then(draft.drop)).catch(() => {})
    await interrupt()
    const next = await open()
    end(isKept ? undefined : new Error('lost'))
    await sending
    await settled()
    expect(next.form.text).toBe(isKept ? '' : '水泥')
  }
})

test('whoever opens a form again whose answer was lost hears what became of it, and finds what hasn\'t arrived', async () => {
  let stored: { id: number; text: string }[] = []
  let arrives = true
  let isAnswered = false
  const add = addOnce('日志', {
    toSend: ({ text }: { text: string }) => ({ text }),
    async send({ text }) {
      if (arrives) stored = [{ id: stored.length + 1, text }, ...stored]
      if (!isAnswered) throw new TransportError('lost')
    },
    list: async () => stored,
    change: async ({ id }, { text }) => { stored = [{ id, text }, ...stored.filter(one => one.id !== id)] },
  })
  const begin = () => open(7, () => ({ makes: add.lookAhead(), until: () => '2024-05-06 18:00' }))
  vi.useFakeTimers({ now: new Date('2024-05-06T19:00'), toFake: ['Date'] })
  for (const [hasArrived, change, expected] of [[true, '', ''], [false, '', '水泥'], [true, '，十吨', '水泥，十吨']] as const) {
    [stored, arrives, isAnswered] = [[], hasArrived, false]
    const { form } = await begin()
    await settled()
    form.text = '水泥'
    await nextTick()
    await expect(add(form)).rejects.toThrow('lost')
    form.text += change
    await nextTick()
    // What it is about is over the next morning.
    vi.setSystemTime(new Date(change ? '2024-05-06T19:05' : '2024-05-07T08:00'))

    const again = await begin()
    await settled()
    expect(again.form.text).toBe(expected)
    vi.setSystemTime(new Date('2024-05-06T19:00'))
    ;[arrives, isAnswered] = [true, true]
    const sending = expected && add(again.form)
    await settled()
    feedback.sheet.value?.answer(0)
    await sending
    expect(stored).toEqual([{ id: 1, text: expected || '水泥' }])
    storage.remove('journal')
  }
  expect(feedback.toasts.value.map(({ text }) => text)).toEqual(['上次的日志已提交成功', '上次的日志没有提交成功'])
  vi.useRealTimers()
})

test('whoever types on while the app looks up what has become of a form loses nothing of it', async () => {
  let stored: { id: number; text: string }[] = []
  let looking = Promise.resolve()
  const add = addOnce('反馈', {
    toSend: ({ text }: { text: string }) => ({ text }),
    async send({ text }) {
      stored = [{ id: 1, text }]
      throw new TransportError('lost')
    },
    list: () => looking.then(() => stored),
  })
  const begin = () => open(7, () => ({ makes: add.lookAhead() }))
  const { form } = await begin()
  await settled()
  form.text = '水泥'
  await nextTick()
  await expect(add(form)).rejects.toThrow('lost')

  let end!: () => void
  looking = new Promise(resolve => { end = resolve })
  const again = await begin()
  again.form.text += '，十吨'
  window.dispatchEvent(new Event('input'))
  // What was typed is kept by now.
  await wait(600)
  end()
  await settled()
  expect(again.form.text).toBe('水泥，十吨')
  expect(ownDraft('journal')).toMatchObject({ text: '水泥，十吨' })
})

test('nobody waits long to hear whether a form has arrived: with bad reception it opens as it was', async () => {
  const add = addOnce('采购', {
    toSend: ({ text }: { text: string }) => ({ text }),
    send: async () => { throw new TransportError('lost') },
    list: () => (isReachable ? Promise.resolve([]) : new Promise<never>(() => {})),
  })
  let isReachable = true
  const begin = () => open(7, () => ({ makes: add.lookAhead() }))
  const { form } = await begin()
  form.text = '水泥'
  await nextTick()
  await expect(add(form)).rejects.toThrow('lost')

  isReachable = false
  vi.useFakeTimers()
  const again = await begin()
  expect(feedback.overlay.value).toBeDefined()
  await vi.advanceTimersByTimeAsync(5000)
  expect(feedback.overlay.value).toBeUndefined()
  expect(again.form.text).toBe('水泥')
  vi.useRealTimers()
})

test('a form that stays open once it is sent begins the next draft with its next change', async () => {
  const { form, draft } = await open(7, () => ({ goesOn: true }))
  form.text = 'first'
  await nextTick()
  draft.drop()
  form.text = 'second'
  await vi.waitFor(() => expect(storage.get('journal')).toMatchObject({ text: 'second' }))
})

test('neither a sent form nor one that nobody touched writes over what has been kept since', async () => {
  const { form, draft } = await open()
  form.text = 'sent'
  draft.drop()
  await interrupt()
  expect(storage.get('journal')).toBeUndefined()

  const older = await open()
  older.form.text = 'older'
  await interrupt()
  storage.set('journal', { text: 'newer', person_id: 7 })
  await goBack()
  await interrupt()
  expect(storage.get('journal')).toMatchObject({ text: 'newer' })
})

test('a form that is sent in one tab of a browser leaves the draft of another one', async () => {
  const { form, draft } = await open()
  form.text = '一层'
  await interrupt()
  const kept = ownDraft<typeof form>('journal')!
  storage.set('journal', { text: '二层', rows: kept.rows, person_id: 7, kept_at: 1 })
  draft.drop()
  expect(ownDraft('journal')).toMatchObject({ text: '二层' })

  // Whoever goes on with it there ends it there.
  const other = await open()
  other.draft.drop()
  expect(ownDraft('journal')).toBeUndefined()
})

test('what stood in a form by itself is told anew when it is opened again, but not on another day', async () => {
  const openAt = async (time: string) => {
    vi.useFakeTimers({ now: new Date(time), toFake: ['Date'] })
    const form = reactive({ reason: '', from: '17:30', to: time })
    await showInPage({ setup: () => { useDraft('overtime', form, { until: ({ to }) => to }); return () => null } })
    return form
  }
  Object.assign(await openAt('2024-05-06 19:00'), { reason: '浇筑', from: '18:00' })
  await interrupt()
  expect(await openAt('2024-05-06 21:30')).toEqual({ reason: '浇筑', from: '18:00', to: '2024-05-06 21:30' })
  expect(await openAt('2024-05-07 06:30')).toEqual({ reason: '浇筑', from: '18:00', to: '2024-05-06 19:00' })
  vi.useRealTimers()
})

test('what was about days that are over lasts an interruption, but doesn\'t come back on another day', async () => {
  const openAgain = () => open(7, () => ({ until: () => '2024-05-06 18:00' }))
  vi.useFakeTimers({ now: new Date('2024-05-06T19:00'), toFake: ['Date'] })
  const { form } = await openAgain()
  form.text = '感冒'
  await interrupt()
  expect((await openAgain()).form.text).toBe('感冒')
  vi.setSystemTime(new Date('2024-05-07T08:00'))
  expect((await openAgain()).form.text).toBe('')
  vi.useRealTimers()
})
