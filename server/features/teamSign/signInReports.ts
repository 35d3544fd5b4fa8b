import { post, type Feature } from '../../feature'
import { one, TIME, type State } from '../../state'
import { isInView, nameOf, userOf, type Person } from '../account/people'
import { mayUse } from '../organisation/menu'

declare module '../../state' {
  interface State { signInReports: SignInReport[] }
}

/** A report about recorded work time. */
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
      filedAt: state.ago(30, 'hour'),
      readBy: [],
    })
  },

  operations: [
    post('v5/team-signed/report', ({ state, person, params }) => {
      const content = params.text('content').trim()
      state.add(state.signInReports, { reporterId: person.id, content, filedAt: state.now().format(TIME), readBy: [] })
    }),
    post('v5/team-signed/report-list', ({ state, person }) => ({
      list: readable(state, person).reverse().map(report => describe(state, report)),
    })),
    post('v5/team-signed/report-detail', ({ state, person, user, params }) => {
      const report = one(readable(state, person), params.number('id'))
      if (!report.readBy.includes(user.id)) report.readBy.push(user.id)
      return describe(state, report)
    }),
    post('v5/team-signed/report-unread', ({ state, person }) => ({ count: unreadReports(state, person).length })),
  ],
}

const readable = (state: State, reader: Person) => mayUse(state, reader, 'jubaoxinxi')
  ? state.signInReports.filter(({ reporterId }) => isInView(state, reader, one(state.persons, reporterId)))
  : []

const unreadReports = (state: State, reader: Person) =>
  readable(state, reader).filter(({ readBy }) => !readBy.includes(userOf(state, reader).id))

const describe = (state: State, { id, reporterId, content, filedAt }: SignInReport) =>
  ({ id, reporter_name: nameOf(state, reporterId), ctime: filedAt, content, reason_type: 0, reason_text: '' })
