import { get, post, Reply, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { needOperator, userOf } from '../account/people'
import type { Company } from '../organisation/organisation'

declare module '../organisation/organisation' {
  interface Company {
    review?: 'agreed' | 'refused'
    isStopped?: boolean
  }
}

/** Companies that want to use the service are looked at by whoever runs it. */
export const companyReviews: Feature = {
  seed(_, { contractor, service }) {
    contractor.review = service.review = 'agreed'
  },

  operations: [
    get('company/checklist', call => companiesFor(call)
      .filter(({ review }) => Boolean(review) === (call.params.number('status') === 1))
      .map(company => describe(call.state, company))),
    get('company/one', call => {
      const company = one(companiesFor(call), call.params.number('id'))
      const founder = founderOf(call.state, company)
      return { groupname: company.name, code: company.code, username: founder?.name, phone: founder?.phone, email: company.email }
    }),
    post('company/checkstatus', call => {
      const company = one(companiesFor(call), call.params.number('id'))
      if (company.review) throw new Refusal('该企业已审核')
      company.review = call.params.number('status') === 1 ? 'agreed' : 'refused'
      return new Reply(null, { message: '审核成功' })
    }),
    post('company/checkserverpost', call => {
      const company = one(companiesFor(call), call.params.number('groupid'))
      company.isStopped = call.params.number('status') === 1
      return new Reply(null, { message: company.isStopped ? '已停止服务' : '已开启服务' })
    }),
  ],
}

function companiesFor(call: MemberCall) {
  needOperator(call)
  return call.state.companies.filter(({ kind }) => kind === 1)
}

function founderOf(state: State, { id }: Company) {
  const person = state.persons.find(({ identityId }) => one(state.identities, identityId).companyId === id)
  return person && userOf(state, person)
}

const describe = (state: State, company: Company) => ({
  ID: company.id,
  GroupID: company.id,
  Name: founderOf(state, company)?.name ?? '',
  groupname: company.name,
  code: company.code,
  email: company.email,
  statusname: company.isStopped ? '停止服务' : company.review === 'refused' ? '已拒绝' : '服务中',
})
