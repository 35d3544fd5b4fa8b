import { get, post } from '../operation'
import { pendingApprovals } from '../records/approvals'
import { dayOf, unreadReports, type SignIn } from '../records/attendance'
import { mayUse } from '../records/menu'
import { unreadMessages, unreadNotices } from '../records/messages'
import { companyNodes } from '../records/organisation'
import { companyOf, isInView, ownPerson, userOf, type Person } from '../records/people'
import { mustTakeExam } from '../records/siteEntry'
import { one, type State } from '../state'

export const home = [
  post('v5/exam/entry-exam-gate', ({ state, user, person, params }) => {
    const examinee = ownPerson(state, user, params.number('person_id', person.id))
    return { need_exam: mustTakeExam(state, examinee, one(state.projects, params.number('project_id'))) ? 1 : 0 }
  }),

  get('v5/user/isPopSetOrg', ({ state, person }) => {
    const hasDepartments = companyNodes(state, companyOf(state, person).id).length > 1
    return { is_pop_set_org: person.role === 1 && !hasDepartments ? 1 : 0 }
  }),

  post('v5/team-signed/report-unread', ({ state, person }) => ({ count: unreadReports(state, person).length })),

  get('v5/message/getnum', ({ state, person }) => {
    const notice = unreadNotices(state, person).length
    const message = unreadMessages(state, person).length
    return { notice, message, total: notice + message }
  }),

  post('v5/approval/count', ({ state, person }) => pendingApprovals(state, person)),

  get('v5/message/horse', ({ state, person }) => [
    { type: 0, data: unreadNotices(state, person).map(({ id, title }) => ({ id, title })) },
    { type: 1, data: unreadMessages(state, person).map(({ title, content, sendId }) => ({ title, content, send_id: sendId })) },
    { type: 2, data: { content: arrivals(state, person) } },
    { type: 3, data: { content: honourRoll(state, person) } },
  ]),

  post('v2/market/carousel', ({ state, origin }) =>
    state.adverts.map(({ title, picture, type, url }) => ({ title, thumb_url: origin + picture, type, url }))),
]

function arrivals(state: State, viewer: Person) {
  const names = new Set(signInsInView(state, viewer, 0).map(signIn => nameOf(state, signIn)))
  return names.size && mayUse(viewer, 'qiandaoshenpi') ? `今日到岗 ${names.size} 人：${[...names].join('、')}` : ''
}

function honourRoll(state: State, viewer: Person) {
  const daysByName = new Map<string, Set<string>>()
  for (const signIn of signInsInView(state, viewer, 30)) {
    const name = nameOf(state, signIn)
    daysByName.set(name, (daysByName.get(name) ?? new Set()).add(dayOf(signIn)))
  }
  const [best] = [...daysByName].sort(([, a], [, b]) => b.size - a.size)
  return best ? `近30天出勤之星：${best[0]}，出勤 ${best[1].size} 天` : ''
}

function signInsInView(state: State, viewer: Person, days: number) {
  const first = state.now().subtract(days, 'day').format('YYYY-MM-DD')
  return state.signIns.filter(signIn => dayOf(signIn) >= first && isInView(state, viewer, one(state.persons, signIn.personId)))
}

const nameOf = (state: State, signIn: SignIn) => userOf(state, one(state.persons, signIn.personId)).name
