import type { Feature } from '../../feature'
import { expenses } from './expenses'

export default [expenses] satisfies Feature[]
