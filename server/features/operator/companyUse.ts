import { get, paged, post, type Feature, type MemberCall } from '../../feature'
import { newestFirst, one, type State } from '../../state'
import { identitiesOf, needOperator, userOf, type User } from '../account/people'
import { projectsOf, type Company } from '../organisation/organisation'

declare module '../../state' {
  interface State { visits: Visit[] }
}

/** Somebody has opened a part of the app. */
interface Visit {
  id: number
  userId: number
  companyId: number
  ip: string
  module: string
  at: string
}

const LOGIN = '登录'

/** How companies use the service, for whoever runs it. */
export const companyUse: Feature = {
  tables: ['visits'],

  seed(state, { contractor, labour, manager, worker, guestInLabour }) {
    const visit = ({ id: companyId }: Company, { id: userId }: User, module: string, hours: number) =>
      state.add(state.visits, { companyId, userId, ip: '101.82.64.17', module, at: state.ago(hours, 'hour') })
    for (const module of ['工人签到', '审批', '工作日志', '项目管理', '材料管理', '通知中心']) {
      for (const days of [0, 1]) visit(contractor, manager, module, days * 24 + 2)
    }
    visit(contractor, manager, LOGIN, 27)
    visit(contractor, worker, LOGIN, 50)
    visit(labour, userOf(state, guestInLabour), LOGIN, 8)
  },

  operations: [
    get('groupoadate/one', call => {
      const { state } = call
      const company = namedCompany(call, 'id')
      const users = usersOf(state, company)
      const [head] = users
      return {
        Name: company.name,
        Code: company.code,
        username: head?.name,
        Phone: head?.phone,
        Email: company.email,
        user_data: [
          { name: '用户数', value: users.length },
          { name: '项目数', value: projectsOf(state, company).length },
          { name: '登录次数', value: visitsOf(state, company).filter(({ module }) => module === LOGIN).length },
        ],
      }
    }),
    post('groupoadate/user', call => {
      const { state, params } = call
      const company = namedCompany(call, 'groupid')
      return paged(usersOf(state, company).map(user => {
        const logins = visitsOf(state, company, user).filter(({ module }) => module === LOGIN)
        return { id: user.id, name: user.name, login_count: logins.length, status_name: '在职', login_time: logins[0]?.at ?? '' }
      }), params)
    }),
    post('groupoadate/visitRecord', call => {
      const { state, params } = call
      const company = namedCompany(call, 'groupid')
      const visits = visitsOf(state, company, one(state.users, params.number('userid')))
      return paged(visits.map(({ ip, module, at }) => ({ group_name: company.name, ip, page: module, time: at })), params)
    }),
  ],
}

function namedCompany(call: MemberCall, name: string) {
  needOperator(call)
  return one(call.state.companies, call.params.number(name))
}

const usersOf = (state: State, { id }: Company) =>
  state.users.filter(user => identitiesOf(state, user).some(({ companyId }) => companyId === id))

const visitsOf = (state: State, { id }: Company, user?: User) =>
  newestFirst(state.visits.filter(({ companyId, userId }) => companyId === id && (!user || userId === user.id)), ({ at }) => at)
