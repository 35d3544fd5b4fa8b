import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one } from '../../state'
import { companyOf } from '../account/people'
import { may } from '../organisation/rights'

declare module '../../state' {
  interface State { billingEntities: BillingEntity[] }
}

/** In whose name bills are made out. */
interface BillingEntity {
  id: number
  companyId: number
  name: string
}

interface Category {
  id: number
  group: string
  name: string
  /** Money is lent or paid back. */
  needsBorrower?: boolean
  takesLoans?: boolean
  /** What the explanation is called, where it isn't simply one. */
  explanation?: string
  isSelfEvident?: boolean
}

export const categories: Category[] = [
  { id: 301, group: '办公费用', name: '办公用品' },
  { id: 302, group: '现场费用', name: '辅材零星采购' },
  { id: 305, group: '现场费用', name: '机械用油', explanation: '用油机械和去向' },
  { id: 303, group: '差旅费用', name: '交通费', isSelfEvident: true },
  { id: 304, group: '借款', name: '备用金', needsBorrower: true },
  { id: 306, group: '借款', name: '冲抵借款', needsBorrower: true, takesLoans: true },
]
export const vouchers = [{ id: 321, name: '增值税普通发票' }, { id: 322, name: '收据' }]

export const categoryText = ({ group, name }: Category) => `${group}-${name}`
export const voucherText = ({ name }: { name: string }) => `凭证类型-${name}`

/** Money that is lent: what it is spent on comes with the claim that pays it off. */
export const isLoan = ({ needsBorrower, takesLoans }: Category) => Boolean(needsBorrower && !takesLoans)

const flag = (isSet?: boolean) => (isSet ? 1 : 0)

export const expenseKinds: Feature = {
  tables: ['billingEntities'],

  seed(state, { contractor }) {
    for (const name of [contractor.name, '上海澄垣建设工程有限公司嘉定分公司']) {
      state.add(state.billingEntities, { companyId: contractor.id, name })
    }
  },

  operations: [
    get('v2/app/expense/gettype', () => ({
      type: [...new Set(categories.map(({ group }) => group))].map((Name, index) => ({
        // Groups are numbered apart.
        ID: 301 + index,
        Name,
        child: categories.filter(({ group }) => group === Name).map(category => ({
          ID: category.id,
          Name: category.name,
          is_show_loan: flag(category.takesLoans),
          is_show_loan_company: flag(category.needsBorrower),
          placeholder: category.explanation ?? '',
          is_require: flag(!category.isSelfEvident),
        })),
      })),
      invoice: vouchers,
      unit: ['个', '盒', '支', '包', '桶', '升', '次', '笔'],
    })),

    get('v5/billing-entity/list', call => ({
      list: ownEntities(call).map(({ id, name }) => ({ id, name })),
      is_personnel_manage: flag(may(call.state, call.person, 'viewCompany')),
    })),
    post('v5/billing-entity/add', call => {
      mustLookAfter(call)
      const name = call.params.text('name').trim()
      if (ownEntities(call).some(entity => entity.name === name)) throw new Refusal('该计费实体已存在')
      const { id } = call.state.add(call.state.billingEntities, { companyId: companyOf(call.state, call.person).id, name })
      return { id, name }
    }),
    post('v5/billing-entity/del', call => {
      mustLookAfter(call)
      const entity = one(ownEntities(call), call.params.number('id'))
      call.state.billingEntities = call.state.billingEntities.filter(other => other !== entity)
    }),
  ],
}

const ownEntities = ({ state, person }: MemberCall) =>
  state.billingEntities.filter(({ companyId }) => companyId === companyOf(state, person).id)

function mustLookAfter({ state, person }: MemberCall) {
  if (!may(state, person, 'viewCompany')) throw new Refusal('您没有管理计费实体的权限')
}
