import type { Feature } from '../../feature'
import { formRecords } from './records'

export default [formRecords] satisfies Feature[]
