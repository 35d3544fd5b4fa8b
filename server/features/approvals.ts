import { post, type Feature } from '../feature'
import { one, type State } from '../state'
import { mayUse } from './menu'
import { isInView, type Person } from './people'

/** The requests that wait for a person's decision, under the name by which the app shows their number. */
const waiting: Record<string, (state: State, approver: Person) => unknown[]> = {
  user_count: (state, approver) => mayUse(approver, 'renyuanshenpi')
    ? state.siteEntries.filter(entry => [2, 4].includes(entry.pending) && isInView(state, approver, one(state.persons, entry.personId)))
    : [],
}

export const approvals: Feature = {
  operations: [
    post('v5/approval/count', ({ state, person }) => {
      const counts = Object.entries(waiting).map(([name, requests]) => [name, requests(state, person).length] as const)
      return { ...Object.fromEntries(counts), count: counts.reduce((sum, [, count]) => sum + count, 0) }
    }),
  ],
}
