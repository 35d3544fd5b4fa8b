import type { Feature } from '../../feature'
import { leaveTables } from './leaveTables'
import { monthTables } from './monthTables'

export default [monthTables, leaveTables] satisfies Feature[]
