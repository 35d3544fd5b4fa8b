import type { Feature } from '../../feature'
import { businessCodes } from './businessCodes'
import { entryRegistration } from './entryRegistration'
import { safetyExams } from './safetyExams'
import { siteEntry } from './siteEntry'

export default [siteEntry, entryRegistration, safetyExams, businessCodes] satisfies Feature[]
