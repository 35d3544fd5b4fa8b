import { post, type Feature } from '../feature'
import { one, type State } from '../state'
import { mayUse } from './menu'
import { isEmployed, isInView, type Person } from './people'

interface Request {
  personId: number
}

/** What nobody has decided yet. Who has left the company waits no longer. */
const undecided: Record<string, (state: State) => Request[]> = {
  entries: state => state.siteEntries.filter(({ pending }) => pending === 2 || pending === 4),
}
const undecidedIn = (state: State, kind: keyof typeof undecided) =>
  undecided[kind]!(state).filter(({ personId }) => isEmployed(state, one(state.persons, personId)))

export const undecidedOf = (state: State, { id }: Person) =>
  Object.keys(undecided).flatMap(kind => undecidedIn(state, kind)).filter(({ personId }) => personId === id)

/** The requests that wait for a person's decision, under the name by which the app shows their number. */
const waiting: Record<string, (state: State, approver: Person) => Request[]> = {
  user_count: (state, approver) => mayUse(approver, 'renyuanshenpi')
    ? undecidedIn(state, 'entries').filter(({ personId }) => isInView(state, approver, one(state.persons, personId)))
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
