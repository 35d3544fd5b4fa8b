import type { Feature } from '../../feature'
import { rebarCounting } from './rebarCounting'
import { formRecords } from './records'

export default [formRecords, rebarCounting] satisfies Feature[]
