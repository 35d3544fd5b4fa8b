import { get, post, type Feature } from '../../feature'
import type { State } from '../../state'
import type { Person } from '../account/people'
import { countOf, waitingFor } from '../approvalFlow/requests'
import { shiftsToReview } from './dutyReviews'
import { newcomersFor } from './peopleOrders'
import { signInsToCheck } from './signInChecks'

export const counts: Feature = {
  operations: [
    post('v5/approval/count', ({ state, person }) => pendingCounts(state, person)),
    get('v5/examine/list', ({ state, person }) => pendingCounts(state, person)),
  ],
}

/** How much waits for an approver, under the names by which the app shows it. */
function pendingCounts(state: State, approver: Person) {
  const counts: Record<string, number> = {
    user_count: newcomersFor(state, approver).length,
    signed_count: signInsToCheck(state, approver).length,
    signed_labourer_record_count: shiftsToReview(state, approver).length,
  }
  for (const name of waitingFor(state, approver).map(countOf)) counts[name] = (counts[name] ?? 0) + 1
  return { ...counts, count: Object.values(counts).reduce((sum, count) => sum + count) }
}
