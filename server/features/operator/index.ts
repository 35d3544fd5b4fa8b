import type { Feature } from '../../feature'
import { companyUse } from './companyUse'

export default [companyUse] satisfies Feature[]
