import { askModal, type ModalOptions } from '@/kit/feedback'
import type { Answer } from './request'
import { save } from './saving'

/** Its text alone, or more, as what can't be taken back needs. */
type Question = string | ModalOptions

const optionsOf = (question: Question) => (typeof question === 'string' ? { text: question } : question)

/** Goes on only when the user agrees. */
export async function askThen(question: Question, act: () => Promise<unknown>) {
  if (await askModal(optionsOf(question))) await act()
}

/** What the server says when it wants to be sure. */
export type Confirmation<T = unknown> = (T & { is_confirm?: number }) | null

/**
 * Sends what can't be taken back. As long as the server wants to have it confirmed, its message is the next question.
 * Gives the last answer, or nothing when the user has cancelled.
 */
export async function confirmLoop<T>(
  question: Question, send: (is_confirm: 0 | 1) => Promise<Answer<Confirmation<T>>>,
) {
  const asked = optionsOf(question)
  let { text } = asked
  for (let is_confirm: 0 | 1 = 0; ; is_confirm = 1) {
    if (text && !await askModal({ ...asked, text })) return undefined
    const answer = await save(() => send(is_confirm))
    if (Number(answer.data?.is_confirm) !== 1) return answer
    text = answer.message || asked.text || '确定要继续吗？'
  }
}
