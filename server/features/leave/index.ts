import type { Feature } from '../../feature'
import { leaves } from './leaves'
import { overtimes } from './overtimes'

export default [leaves, overtimes] satisfies Feature[]
