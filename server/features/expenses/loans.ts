import { post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one } from '../../state'
import { expense } from './expenses'
import { categories, isLoan } from './kinds'

declare module '../../state' {
  interface State { borrowers: Borrower[] }
}

/** For whom somebody borrows money. */
interface Borrower {
  id: number
  userId: number
  name: string
}

export const loans: Feature = {
  tables: ['borrowers'],

  seed(state, { worker }) {
    for (const name of ['云栖苑项目部', '钢筋班']) state.add(state.borrowers, { userId: worker.id, name })
  },

  operations: [
    post('v2/app/expense/userLoanAndCompany', call => {
      const { state, person } = call
      const own = expense.all(state).filter(({ applicantId }) => applicantId === person.id)
      const lent = expense.granted(state).filter(claim => own.includes(claim) && isLoan(one(categories, claim.facts.categoryId)))
      return {
        user_loan: lent.map(loan => ({
          id: loan.id,
          time: loan.askedAt,
          is_applied: own.some(({ facts, isWithdrawn }) => facts.loanId === loan.id && !isWithdrawn) ? 1 : 0,
          detail: loan.facts.items,
        })),
        user_company: ownBorrowers(call).map(({ name }) => name),
      }
    }),
    post('v2/app/expense/saveUserLoanCompany', call => {
      const { state, user } = call
      state.add(state.borrowers, { userId: user.id, name: newName(call) })
    }),
    post('v2/app/expense/upUserLoanCompany', call => {
      const borrower = ownBorrowers(call)[call.params.number('key')]
      if (!borrower) throw new Refusal('记录不存在')
      borrower.name = newName(call)
    }),
    post('v2/app/expense/delUserLoanCompany', call => {
      const gone = ownBorrowers(call).find(({ name }) => name === call.params.text('user_loan_company'))
      if (!gone) throw new Refusal('记录不存在')
      call.state.borrowers = call.state.borrowers.filter(borrower => borrower !== gone)
    }),
  ],
}

const ownBorrowers = ({ state, user }: MemberCall) => state.borrowers.filter(({ userId }) => userId === user.id)

function newName(call: MemberCall) {
  const name = call.params.text('user_loan_company').trim()
  if (ownBorrowers(call).some(borrower => borrower.name === name)) throw new Refusal('该借款单位已存在')
  return name
}
