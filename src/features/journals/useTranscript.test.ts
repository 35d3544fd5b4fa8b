import { expect, test, vi } from 'vitest'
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
