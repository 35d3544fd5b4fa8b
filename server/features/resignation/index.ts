/*
 * Puts the resignation feature into the list that this folder exports.
 */
import type { Feature } from '../../feature'
import { resignation } from './resignation'

export default [resignation] satisfies Feature[]
