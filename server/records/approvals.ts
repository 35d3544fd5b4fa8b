import { one, type State } from '../state'
import { mayUse } from './menu'
import { isInView, type Person } from './people'

/** The requests that wait for a person's decision, under the name by which the app shows their number. */
const waiting: Record<string, (state: State, approver: Person) => unknown[]> = {
  user_count: (state, approver) => mayUse(approver, 'renyuanshenpi')
    ? state.siteEntries.filter(entry => [2, 4].includes(entry.pending) && isInView(state, approver, one(state.persons, entry.personId)))
    : [],
}

export function pendingApprovals(state: State, approver: Person): Record<string, number> {
  const counts = Object.entries(waiting).map(([name, requests]) => [name, requests(state, approver).length] as const)
  return { ...Object.fromEntries(counts), count: counts.reduce((sum, [, count]) => sum + count, 0) }
}
