import type { Feature } from '../../feature'
import { companyReviews } from './companyReviews'
import { counts } from './counts'
import { dutyReviews } from './dutyReviews'
import { olderRequests } from './olderRequests'
import { peopleOrders } from './peopleOrders'
import { signInChecks } from './signInChecks'

export default [counts, olderRequests, peopleOrders, companyReviews, dutyReviews, signInChecks] satisfies Feature[]
