import type { Feature } from '../../feature'
import { examPapers } from './examPapers'

export default [examPapers] satisfies Feature[]
