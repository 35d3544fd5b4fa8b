import { post, type Feature } from '../feature'
import { one, TIME, type State } from '../state'
import { mayUse } from './menu'
import { isInView, userOf, type Person } from './people'

declare module '../state' {
  interface State { signInReports: SignInReport[] }
}

/** An anonymous report about recorded work time. */
interface SignInReport {
  id: number
  reporterId: number
  content: string
  filedAt: string
  /** Ids of users. */
  readBy: number[]
}

export const signInReports: Feature = {
  tables: ['signInReports'],

  seed(state, { workerOnSite }) {
    state.add(state.signInReports, {
      reporterId: workerOnSite.id,
      content: '上周六木工班加班到晚上八点，只按一个工日记，应该记一点二个工日。',
      filedAt: state.now().subtract(30, 'hour').format(TIME),
      readBy: [],
    })
  },

  operations: [
    post('v5/team-signed/report-unread', ({ state, person }) => ({ count: unreadReports(state, person).length })),
  ],
}

const unreadReports = (state: State, reader: Person) => mayUse(state, reader, 'jubaoxinxi')
  ? state.signInReports.filter(({ reporterId, readBy }) =>
    isInView(state, reader, one(state.persons, reporterId)) && !readBy.includes(userOf(state, reader).id))
  : []
