import type { Feature } from '../../feature'
import { messages } from './messages'

export default [messages] satisfies Feature[]
