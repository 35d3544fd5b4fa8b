import { expect, test, vi } from 'vitest'
import { api } from '@/common/api'
import { isWithoutVoice, useTranscript } from './useTranscript'

vi.mock('@/common/api', () => ({ api: { worklogspeechtotext: vi.fn() } }))

const hear = (text: string, message = '') =>
  vi.mocked(api.worklogspeechtotext).mockResolvedValue({ status: 1000, message, data: { text } })
const recorded = (talk_content: string, transcript: string | null = '') =>
  ({ preShiftAudio: [{ url: '/1.m4a', id: 1 }], talk_content, transcript })

test.each([
  ['操作成功', '识别失败，请重试', false],
  ['未识别到语音内容', '未识别到语音内容', true],
])('an answer without a text that says %s leaves what was typed', async (message, error, needsNewRecording) => {
  hear('', message)
  const form = recorded('手写')
  const talk = useTranscript(form)
  await talk.transcribe()
  expect([talk.error.value, isWithoutVoice(talk.error.value), form.talk_content]).toEqual([error, needsNewRecording, '手写'])
})

test('the text of a recording stands below the notes for it, comes and goes with it, and stays once somebody has changed it', async () => {
  hear('系好安全带')
  const form = recorded('今天讲三点\n')
  const talk = useTranscript(form)
  await talk.transcribe()
  expect(form.talk_content).toBe('今天讲三点\n系好安全带')
  talk.clear()
  expect(form.talk_content).toBe('今天讲三点')

  await talk.transcribe()
  form.talk_content = '今天讲三点\n系好双钩安全带'
  talk.clear()
  expect(form.talk_content).toBe('今天讲三点\n系好双钩安全带')
})

test('a text that was still to come when the app ended comes after all, and no other comes twice', async () => {
  hear('系好安全带')
  const [interrupted, done] = [recorded('今天讲三点', null), recorded('系好安全带', '系好安全带')]
  useTranscript(interrupted)
  useTranscript(done)
  await vi.waitFor(() => expect(interrupted.talk_content).toBe('今天讲三点\n系好安全带'))
  expect(done.talk_content).toBe('系好安全带')
})
