import { api } from '@/common/api'

export const feedbackTypes = ['新功能建议', '功能问题', '平台规则', '未收到款', '其他'] as const
export type FeedbackType = (typeof feedbackTypes)[number]

export interface FeedbackRow {
  id: number
  username: string
  status_name: string
  time: string
}

export interface FeedbackEntry extends FeedbackRow {
  /** 1: no further reply is possible. */
  status: number
  type_name?: string
  content: string
  content_file: { url: string }[]
  feedback_content?: string
  feedback_content_file: { url: string }[]
  /** The viewer may reply. */
  is_manager?: number
}

/** The feedback that the user handles as a manager, or has sent. */
export const listFeedback = (isManager: boolean) =>
  (isManager ? api.v2AppServiceOrderManagerFeedback : api.v2AppServiceOrderFeedback)<FeedbackRow[]>
