import { shallowRef, watch } from 'vue'
import { api } from '@/common/api'
import { latest } from '@/common/latest'
import { failText } from '@/common/locate'
import type { JournalForm } from './journalForm'

const FAILED = '识别失败，请重试'

/** Turns the recorded talk into its text, which takes the place of what stood there before. */
export function useTranscript(form: Pick<JournalForm, 'preShiftAudio' | 'talk_content'>) {
  const isPending = shallowRef(false)
  const error = shallowRef('')
  const turns = latest()
  const recordingId = () => form.preShiftAudio[0]?.id

  /** What stood there when the recording was made; somebody may write more while it can't go up. */
  let before = ''
  watch(() => form.preShiftAudio.find(({ id }) => !id)?.url, made => { if (made) before = form.talk_content })

  async function transcribe() {
    const xfileid = recordingId()
    if (!xfileid) return
    const isCurrent = turns.start()
    isPending.value = true
    error.value = ''
    const written = form.talk_content === before ? '' : form.talk_content.trimEnd()
    try {
      const { data, message } = await api.worklogspeechtotext<{ text?: string } | null>({ xfileid }, { isSilent: true })
      if (!isCurrent()) return
      if (data?.text) form.talk_content = [written, data.text].filter(Boolean).join('\n')
      else error.value = isWithoutVoice(message) ? message : FAILED
    } catch (failure) {
      if (isCurrent()) error.value = failText(failure, FAILED)
    }
    if (isCurrent()) isPending.value = false
  }
  // The app may have been closed between the recording and its text.
  if (!form.talk_content) void transcribe()

  return {
    isPending,
    error,
    transcribe,
    /** The recording is gone, and its text with it. */
    clear() {
      turns.drop()
      isPending.value = false
      error.value = ''
      form.talk_content = ''
    },
  }
}

/** There is nothing to try again with such a recording. */
export const isWithoutVoice = (error: string) => /未识别到(讲话|语音)内容/.test(error)
