/*
 * Gathers the features of registration into one list, which the compiler checks against Feature
 * without changing its inferred type.
 */
import type { Feature } from '../../feature'
import { companyTemplates } from './companyTemplates'
import { passwordReset } from './passwordReset'
import { registration } from './registration'
import { smsCodes } from './smsCodes'
import { workplaces } from './workplaces'

export default [companyTemplates, workplaces, smsCodes, passwordReset, registration] satisfies Feature[]
