import type { Feature } from '../../feature'
import { companyReviews } from './companyReviews'
import { companyUse } from './companyUse'

export default [companyReviews, companyUse] satisfies Feature[]
