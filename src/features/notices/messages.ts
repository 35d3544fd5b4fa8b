import { rowsOf, type Id, type Numeric, type PageQuery } from '@/common/answers'
import { api } from '@/common/api'

/** An event that concerns the user. */
export interface Message {
  id: Id
  /** Says what it is about. */
  type: Numeric
  title: string
  content: string
  addtime: string
  /** 0: unread. */
  status: Numeric
  /** What it is about; a request that takes a flow of the company has `is_new`, and a number of its own. */
  send_id: Id
  service_id?: Id
  is_new?: Numeric
  try_recordid?: Id
  /** A project's name, or the stage of an approval. */
  remark?: string
  signed_supplement_time?: string
  dayoff_id?: Id
}

export const listMessages = async (page: PageQuery) => rowsOf(await api.messagelist<Message[]>(page))

/** The message needs no more attention. */
export const closeMessage = ({ id }: Message) => api.messageClose({ id })
export const closeAllMessages = () => api.messageMarkAllRead()

export const isUnread = ({ status }: Pick<Message, 'status'>) => Number(status) === 0

/** Approvals and exams that wait for the user: only the work itself ends such a reminder. */
const reminders = [4, 16, 18, 26, 41, 61, 63]
export const isReminder = (message: Message) =>
  isUnread(message) && message.title !== '审批抄送通知' && reminders.includes(Number(message.type))
