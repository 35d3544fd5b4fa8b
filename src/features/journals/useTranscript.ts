import { shallowRef } from 'vue'
import { api } from '@/common/api'
import { latest } from '@/common/latest'
import { failText } from '@/common/locate'
import type { JournalForm } from './journalForm'

const FAILED = '识别失败，请重试'

/** Turns the recorded talk into its text, below what stands there. */
export function useTranscript(form: Pick<JournalForm, 'preShiftAudio' | 'talk_content' | 'transcript'>) {
  const isPending = shallowRef(false)
  const error = shallowRef('')
  const turns = latest()

  async function transcribe() {
    const xfileid = form.preShiftAudio[0]?.id
    if (!xfileid) return
    const isCurrent = turns.start()
    isPending.value = true
    error.value = ''
    form.transcript = null
    try {
      const { data, message } = await api.worklogspeechtotext<{ text?: string } | null>({ xfileid }, { isSilent: true })
      if (!isCurrent()) return
      if (data?.text) {
        form.talk_content = [form.talk_content.trimEnd(), data.text].filter(Boolean).join('\n')
        form.transcript = data.text
      } else error.value = isWithoutVoice(message) ? message : FAILED
    } catch (failure) {
      if (isCurrent()) error.value = failText(failure, FAILED)
    }
    if (isCurrent()) isPending.value = false
  }
  // The app may have been closed between the recording and its text.
  if (form.transcript === null) void transcribe()

  return {
    isPending,
    error,
    transcribe,
    /** The recording is gone, and its text with it; what somebody has written or changed stays. */
    clear() {
      turns.drop()
      isPending.value = false
      error.value = ''
      if (form.transcript) form.talk_content = form.talk_content.replace(form.transcript, '').trim()
      form.transcript = ''
    },
  }
}

/** There is nothing to try again with such a recording. */
export const isWithoutVoice = (error: string) => /未识别到(讲话|语音)内容/.test(error)
