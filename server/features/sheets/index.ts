/*
 * Gathers the form records, rebar counting and witness records into one list.
 */
import type { Feature } from '../../feature'
import { rebarCounting } from './rebarCounting'
import { formRecords } from './records'
import { witnessRecords } from './witnessRecords'

export default [formRecords, rebarCounting, witnessRecords] satisfies Feature[]
