/*
 * Gathers the features of quick entry into one list for registration.
 */
import type { Feature } from '../../feature'
import { labourTemplates } from './labourTemplates'
import { quickEntry } from './quickEntry'

export default [labourTemplates, quickEntry] satisfies Feature[]
