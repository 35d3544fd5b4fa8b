import { expect, test, vi } from 'vitest'
import { nextTick, reactive } from 'vue'
import { api } from '@/common/api'
import { isWithoutVoice, useTranscript } from './useTranscript'

vi.mock('@/common/api', () => ({ api: { worklogspeechtotext: vi.fn() } }))

test.each([
  ['操作成功', '识别失败，请重试', false],
  ['未识别到语音内容', '未识别到语音内容', true],
])('an answer without a text that says %s leaves what was typed', async (message, error, needsNewRecording) => {
  vi.mocked(api.worklogspeechtotext).mockResolvedValue({ status: 1000, message, data: { text: '' } })
  const form = { preShiftAudio: [{ url: '/1.mp3', id: 1 }], talk_content: '手写' }
  const talk = useTranscript(form)
  await talk.transcribe()
  expect([talk.error.value, isWithoutVoice(talk.error.value), form.talk_content]).toEqual([error, needsNewRecording, '手写'])
})

test.each([
  ['昨天的讲话', '系好安全带'],
  ['没有网络，先手写', '没有网络，先手写\n系好安全带'],
])('a recording takes the place of what stood there before it, not of what was written since: %s', async (written, text) => {
  vi.mocked(api.worklogspeechtotext).mockResolvedValue({ status: 1000, message: '', data: { text: '系好安全带' } })
  const form = reactive({ preShiftAudio: [] as { url: string; id: number | null }[], talk_content: '昨天的讲话' })
  const talk = useTranscript(form)
  form.preShiftAudio = [{ url: 'saved:/1.mp3', id: null }]
  await nextTick()
  form.talk_content = written
  form.preShiftAudio = [{ url: '/1.mp3', id: 1 }]
  await talk.transcribe()
  expect(form.talk_content).toBe(text)
})
