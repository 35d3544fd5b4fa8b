import { addOnce } from '@/common/addOnce'
import { isSet, recordOf, rowsOf, type PageQuery } from '@/common/answers'
import { api } from '@/common/api'
import type { RequestOptions } from '@/common/request'
import type { MediaItem } from '@/components/upload/mediaItem'
import { photoIds } from '@/components/upload/photos'
import { openPage } from '@/kit/pages'

export const feedbackTypes = ['新功能建议', '功能问题', '平台规则', '未收到款', '其他'] as const
export type FeedbackType = (typeof feedbackTypes)[number]

interface FeedbackRow {
  id: number
  username: string
  status_name: string
  time: string
}

interface FeedbackAnswer extends FeedbackRow {
  /** 1: no further reply is possible. */
  status: number
  type_name?: string
  content: string
  content_file?: { url: string }[]
  feedback_content?: string
  feedback_content_file?: { url: string }[]
  /** The viewer may reply. */
  is_manager?: number
}

/** The feedback that the user handles as a manager, or has sent. */
export const listFeedback = async ({ isManager, ...page }: { isManager: boolean } & PageQuery) =>
  rowsOf(await (isManager ? api.v2AppServiceOrderManagerFeedback : api.v2AppServiceOrderFeedback)<FeedbackRow[]>(page))

const urls = (files?: { url: string }[]) => (files ?? []).map(({ url }) => url)

export async function readFeedback(id?: string, options?: RequestOptions) {
  const feedback = recordOf(await api.v2AppServiceOrderFeedbackInfo<FeedbackAnswer>({ id }, options))
  const isAnswered = isSet(feedback.status)
  return {
    ...feedback,
    isAnswered,
    mayReply: isSet(feedback.is_manager) && !isAnswered,
    photos: urls(feedback.content_file),
    replyPhotos: urls(feedback.feedback_content_file),
  }
}

interface NewFeedback {
  type_name: FeedbackType
  content: string
  expense_id?: number
}

export const sendFeedback = addOnce('反馈', {
  toSend: (feedback: NewFeedback, photos: MediaItem[]) => ({ ...feedback, xfileid: photoIds(photos) }),
  send: api.v2AppServiceOrderStoreFeedback,
  list: (_, page) => listFeedback({ isManager: false, ...page }),
  asSent: async ({ id }) => ({ content: (await readFeedback(String(id))).content }),
  showsEnough: true,
  open: ({ id }) => openPage('/pages/feedback/feedBackDetail', { id }),
})

export const sendReply = (id: string | undefined, content: string, photos: MediaItem[]) =>
  api.v2AppServiceOrderUpFeedback({ id, content, xfileid: photoIds(photos) })
