import type { State } from '../state'
import { companyOf, isAdministrator, type Person } from './people'

interface Message {
  content: string
  fileIds: number[]
}

/** What a user tells about the app, and what an administrator of the company answered. */
export interface Feedback extends Message {
  id: number
  userId: number
  /** The company in which the user works at the time; 0 for none. */
  companyId: number
  type: string
  /** The payment that didn't arrive; 0 when it is about something else. */
  expenseId: number
  sentAt: string
  reply?: Message
}

export const mayAnswer = (state: State, person: Person | undefined, feedback: Feedback) =>
  person !== undefined && isAdministrator(person) && companyOf(state, person).id === feedback.companyId
