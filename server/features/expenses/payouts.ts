import dayjs from 'dayjs'
import { paged, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { fileUrls } from '../account/files'
import { companyOf, nameOf } from '../account/people'
import { lastDecision, rowOf } from '../approvalFlow/requests'
import { may } from '../organisation/rights'
import { centsOf, expense, nameOfKind, type Claim } from './expenses'

const Payout = { open: 0, paid: 1, received: 2, missing: 3 } as const

/** The office pays a day after the last approval. */
const paidAt = (claim: Claim) => dayjs(lastDecision(claim)!.at).add(1, 'day')

function payoutOf(state: State, claim: Claim) {
  if (claim.facts.isReceived) return Payout.received
  if (paidAt(claim).isAfter(state.now())) return Payout.open
  return state.feedback.some(({ expenseId, reply }) => expenseId === claim.id && !reply) ? Payout.missing : Payout.paid
}

/** One's own claims; those who see the whole company see all of them. */
function listedClaims({ state, person, params }: MemberCall) {
  const tab = params.number('is_give_out_status')
  const seesAll = may(state, person, 'viewCompany')
  const company = companyOf(state, person)
  return expense.granted(state).filter(claim => {
    const payout = payoutOf(state, claim)
    const isInTab = tab === (payout === Payout.missing ? Payout.paid : payout)
    const isSeen = claim.applicantId === person.id || (seesAll && companyOf(state, one(state.persons, claim.applicantId)) === company)
    return isInTab && isSeen && nameOfKind(claim).includes(params.text('search', ''))
  })
}

const yearOf = ({ askedAt }: Claim) => Number(askedAt.slice(0, 4))

export const payouts: Feature = {
  operations: [
    post('v5/expense/grant', call => {
      const { state, person, params, origin } = call
      const claims = listedClaims(call).filter(claim => !params.has('year') || yearOf(claim) === params.number('year'))
      const { data, more } = paged(claims, params)
      return {
        total: more.count,
        items: (data as Claim[]).map(claim => {
          const status = payoutOf(state, claim)
          return {
            ...rowOf(state, claim),
            is_myself: claim.applicantId === person.id,
            username: nameOf(state, claim.applicantId),
            is_give_out_status: status,
            updatetime: status === Payout.open ? '' : `发放时间：${paidAt(claim).format(TIME)}`,
            voucher: status === Payout.open
              ? null
              : { content: '已转入工资卡', thumb_url: fileUrls(state, claim.facts.fileIds.slice(0, 1)).map(url => origin + url) },
          }
        }),
      }
    }),

    post('v5/expense/grant-year-total-money', call => {
      const claims = listedClaims(call)
      return [...new Set(claims.map(yearOf))].map(year => ({
        year,
        name: `${year}年`,
        value: (claims.filter(claim => yearOf(claim) === year).reduce((cents, { facts }) => cents + centsOf(facts), 0) / 100).toFixed(2),
      }))
    }),

    post('v2/app/expense/upExpenseGiveOut', ({ state, person, params }) => {
      const claim = one(expense.granted(state), params.number('expense_id'))
      if (claim.applicantId !== person.id) throw new Refusal('只能确认自己的费用')
      if (payoutOf(state, claim) !== Payout.paid) throw new Refusal('该费用尚未发放或已收到')
      claim.facts.isReceived = true
    }),
  ],
}
