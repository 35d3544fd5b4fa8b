import type { Feature } from '../../feature'
import { feedback } from './feedback'

export default [feedback] satisfies Feature[]
