/*
 * Gathers messages, notices and the message centre into one list of features.
 */
import type { Feature } from '../../feature'
import { messageCentre } from './messageCentre'
import { messages } from './messages'
import { notices } from './notices'

export default [messages, notices, messageCentre] satisfies Feature[]
