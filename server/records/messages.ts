import type { State } from '../state'
import { companyOf, userOf, type Person } from './people'

/** What a company publishes to all its people. */
export interface Notice {
  id: number
  companyId: number
  authorId: number
  title: string
  /** HTML. */
  content: string
  publishedAt: string
  /** Ids of users. */
  readBy: number[]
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

export interface Advert {
  id: number
  title: string
  /** Path of the picture. */
  picture: string
  /** 1 a page of the app, 2 a web address, 0 nothing. */
  type: 0 | 1 | 2
  url: string
}

export const unreadNotices = (state: State, person: Person) =>
  state.notices.filter(notice =>
    notice.companyId === companyOf(state, person).id && !notice.readBy.includes(userOf(state, person).id))

export const unreadMessages = (state: State, person: Person) =>
  state.messages.filter(message => message.personId === person.id && !message.readAt)
