import type { Feature } from '../../feature'
import { approvals } from './approvals'
import { companyReviews } from './companyReviews'
import { dutyReviews } from './dutyReviews'
import { olderRequests } from './olderRequests'
import { peopleOrders } from './peopleOrders'
import { signInChecks } from './signInChecks'

export default [approvals, olderRequests, peopleOrders, companyReviews, dutyReviews, signInChecks] satisfies Feature[]
