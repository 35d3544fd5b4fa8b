import type { Feature } from '../../feature'
import { TIME, type State } from '../../state'
import type { Person } from '../account/people'

declare module '../../state' {
  interface State { messages: Message[] }
}

/** An event that concerns one person in one of their places. */
export interface Message {
  id: number
  personId: number
  /** Decides which page the message opens. */
  type: number
  title: string
  content: string
  /** The record that the message is about. */
  sendId: number
  sentAt: string
  readAt?: string
}

export const UNSIGNED = '您今天还没有签到'

export const messages: Feature = {
  tables: ['messages'],

  seed(state, { managerInOffice, managerOnSite, workerOnSite, guestInLabour }) {
    const send = ({ id: personId }: Person, type: number, title: string, content: string, sentAt: string) =>
      state.add(state.messages, { personId, type, title, content, sendId: 0, sentAt })
    // Types 33 and 6 open the people approvals and the own sign-in calendar.
    send(managerInOffice, 33, '人员审批', '有新的入职申请等待您审批', state.ago(20, 'hour'))
    send(managerOnSite, 6, '签到提醒', '昨日有1人未签退，请核对', state.ago(9, 'hour'))
    send(workerOnSite, 6, '签到提醒', UNSIGNED, state.ago(1, 'hour'))
    send(guestInLabour, 6, '考勤确认', '请确认上月考勤', state.ago(70, 'hour'))
  },
}

export const sendMessage = (state: State, personId: number, message: Pick<Message, 'type' | 'title' | 'content' | 'sendId'>) =>
  state.add(state.messages, { personId, ...message, sentAt: state.now().format(TIME) })
