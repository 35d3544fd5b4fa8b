import { get, post, type Feature } from '../../feature'
import { one, type State } from '../../state'
import { companyOf, isInView, nameOf, type Person } from '../account/people'
import { unreadMessages } from '../notices/messageCentre'
import { unreadNotices } from '../notices/notices'
import { mayUse } from '../organisation/menu'
import { companyNodes } from '../organisation/organisation'
import { dayOf } from '../signIn/shifts'

declare module '../../state' {
  interface State { adverts: Advert[] }
}

interface Advert {
  id: number
  title: string
  /** Path of the picture. */
  picture: string
  /** 1 a page of the app, 2 a web address, 0 nothing. */
  type: 0 | 1 | 2
  url: string
}

const slides: Omit<Advert, 'id'>[] = [
  { title: '快速入职上线', picture: '/files/adverts/quick-entry.jpg', type: 1, url: '/pages/user/quickentry/quickEntry' },
  { title: '安全生产月', picture: '/files/adverts/safety-month.jpg', type: 1, url: '/pages/notice/index/index' },
  { title: '材料盘点', picture: '/files/adverts/stock-taking.jpg', type: 1, url: '/pages/material/list/list' },
]

export const home: Feature = {
  tables: ['adverts'],

  seed(state) {
    for (const slide of slides) state.add(state.adverts, slide)
  },

  operations: [
    get('v5/user/isPopSetOrg', ({ state, person }) => {
      const hasDepartments = companyNodes(state, companyOf(state, person).id).length > 1
      return { is_pop_set_org: person.role === 1 && !hasDepartments ? 1 : 0 }
    }),

    get('v5/message/horse', ({ state, person }) => [
      { type: 0, data: unreadNotices(state, person) },
      { type: 1, data: unreadMessages(state, person).map(({ title, content, sendId }) => ({ title, content, send_id: sendId })) },
      { type: 2, data: { content: arrivals(state, person) } },
      { type: 3, data: { content: honourRoll(state, person) } },
    ]),

    post('v2/market/carousel', ({ state, origin }) =>
      state.adverts.map(({ title, picture, type, url }) => ({ title, thumb_url: origin + picture, type, url }))),
  ],
}

function arrivals(state: State, viewer: Person) {
  const names = new Set(signInsInView(state, viewer, 0).map(signIn => nameOf(state, signIn.personId)))
  return names.size && mayUse(state, viewer, 'qiandaoshenpi') ? `今日到岗 ${names.size} 人：${[...names].join('、')}` : ''
}

function honourRoll(state: State, viewer: Person) {
  const daysByName = new Map<string, Set<string>>()
  for (const signIn of signInsInView(state, viewer, 30)) {
    const name = nameOf(state, signIn.personId)
    daysByName.set(name, (daysByName.get(name) ?? new Set()).add(dayOf(signIn)))
  }
  const [best] = [...daysByName].sort(([, a], [, b]) => b.size - a.size)
  return best ? `近30天出勤之星：${best[0]}，出勤 ${best[1].size} 天` : ''
}

function signInsInView(state: State, viewer: Person, days: number) {
  const first = state.now().subtract(days, 'day').format('YYYY-MM-DD')
  return state.signIns.filter(signIn => dayOf(signIn) >= first && isInView(state, viewer, one(state.persons, signIn.personId)))
}
