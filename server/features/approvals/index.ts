import type { Feature } from '../../feature'
import { counts } from './counts'
import { dutyReviews } from './dutyReviews'
import { olderRequests } from './olderRequests'
import { peopleOrders } from './peopleOrders'
import { signInChecks } from './signInChecks'

export default [counts, olderRequests, peopleOrders, dutyReviews, signInChecks] satisfies Feature[]
