import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, currentPerson, nameOf, userOf, type Person } from '../account/people'
import { lastDecision, requestsOf, Status, statusOf, type Request } from '../approvalFlow/requests'
import { decideRequests, isInTurn } from '../approvalFlow/olderDecisions'
import { mayUse, mustUse } from '../organisation/menu'
import { approverSteps, centsIn, memberWith, membersOf, nameCard, stepOf, tabIn, wageStatus } from './colleagues'

interface Bonus {
  /** Who gets it. */
  identityId: number
  date: string
  grade: number
  remark: string
  /** In cents; the approver names it. */
  amount?: number
  paidAt?: string
}

export const bonus = requestsOf<Bonus>({
  name: '奖金',
  count: 'awardpay_count',
  messages: { forApprover: 20, forApplicant: 21 },
  steps: approverSteps,
  read: call => {
    const { params } = call
    const grade = params.number('grade')
    if (!(Number.isInteger(grade) && grade >= 1 && grade <= 8)) throw new Refusal('请选择奖金级别')
    return {
      identityId: memberWith(call, params.number('userid')).id,
      date: params.text('time'),
      grade,
      remark: params.text('remark', ''),
    }
  },
  show: (request, state) => showBonus(state, request),
})

function showBonus(state: State, request: Request<Bonus>) {
  const { identityId, date, grade, amount } = request.facts
  return {
    ID: request.id,
    username: nameCard(state, identityId).username,
    DateSubmit: request.askedAt,
    DateApply: `${date} 00:00:00`,
    AwardGrade: grade,
    AwardCount: amount === undefined ? null : amount / 100,
    Status: wageStatus[statusOf(request)],
    a_status: payoutOf(request),
    Remark: lastDecision(request)?.reason ?? '',
    a_Remark: request.facts.remark,
  }
}

/** 0 before it is agreed to, 1 to be paid, 2 paid. */
const payoutOf = (request: Request<Bonus>) => (statusOf(request) === Status.agreed ? (request.facts.paidAt ? 2 : 1) : 0)

export const bonuses: Feature = {
  seed(state, { administrator, managerInOffice, workerOnSite, guestOnSite, foremanOnSite }) {
    const approver = currentPerson(state, administrator)!
    type Asked = Omit<Bonus, 'identityId' | 'date'>
    const ask = (days: number, { identityId }: Person, facts: Asked, isAgreed?: boolean, reason = '') => bonus.keep(
      state,
      {
        applicantId: managerInOffice.id,
        askedAt: state.ago(days),
        flowId: 0,
        steps: [stepOf(approver, isAgreed, reason, state.ago(days - 1))],
      },
      { identityId, date: state.ago(days - 5).slice(0, 10), ...facts },
    )
    ask(40, workerOnSite, { grade: 3, remark: '二层梁板提前两天完成', amount: 80000, paidAt: state.ago(35) }, true, '按三级发放')
    ask(12, foremanOnSite, { grade: 5, remark: '钢筋班零返工', amount: 150050 }, true)
    ask(9, guestOnSite, { grade: 8, remark: '' }, false, '级别与贡献不符')
    ask(2, guestOnSite, { grade: 2, remark: '夜间浇筑留守', amount: 30000 })
    ask(1, workerOnSite, { grade: 4, remark: '带出两名新钢筋工' })
  },

  operations: [
    get('awardpay/getuserlist', call => {
      mustUse(call, 'jiangjinshenqing')
      return membersOf(call).map(({ id }) => nameCard(call.state, id))
    }),
    post('awardpay/addpost', call => {
      mustUse(call, 'jiangjinshenqing')
      bonus.ask(call)
    }),
    get('awardpay/awardlist', call => rowsFor(call, request => asked(call, request))),
    get('awardpay/table', call => rowsFor(call, request => asked(call, request))),
    get('awardpay/one', call => {
      const request = one(bonus.all(call.state), call.params.number('id'))
      const isConcerned = asked(call, request) || request.steps.some(({ approverId }) => approverId === call.person.id)
      if (!isConcerned && !isToPay(call, request)) throw new Refusal('您无权查看该奖金')
      return showWhole(call.state, request)
    }),
    get('awardpay/awarduserlist', call => rowsFor(call, request =>
      payoutOf(request) === 2 && request.facts.identityId === call.person.identityId)),

    get('awardpay/examine', call => bonus.tabToDecide(call, tabIn(call))),
    post('awardpay/savemoney', call => {
      const request = one(bonus.all(call.state), call.params.number('id'))
      if (!isInTurn(call, request)) throw new Refusal('该申请不由您审批或已审批完毕')
      request.facts.amount = centsIn(call, 'money')
    }),
    post('awardpay/examinecheck', call => decide(call, [call.params.number('id')])),
    post('batch/awardPay', call => decide(call, call.params.numbers('id'))),

    get('awardpay/affirmlist', toPay),
    get('awardpay/affirmtable', toPay),
    post('awardpay/affirm', call => {
      mustUse(call, 'jiangjinfafang')
      const request = one(bonus.all(call.state).filter(request => isToPay(call, request)), call.params.number('id'))
      if (request.facts.paidAt) throw new Refusal('该奖金已发放')
      request.facts.paidAt = call.state.now().format(TIME)
    }),
  ],
}

const asked = ({ state, user }: MemberCall, { applicantId }: Request) => userOf(state, one(state.persons, applicantId)) === user

const isToPay = ({ state, person }: MemberCall, request: Request<Bonus>) => mayUse(state, person, 'jiangjinfafang')
  && statusOf(request) === Status.agreed
  && companyOf(state, one(state.persons, request.applicantId)) === companyOf(state, person)

const rowsFor = ({ state, params }: MemberCall, fits: (request: Request<Bonus>) => boolean) => bonus.all(state)
  .filter(fits)
  .map(request => showBonus(state, request))
  .filter(({ username }) => username.includes(params.text('search', '')))

function toPay(call: MemberCall) {
  mustUse(call, 'jiangjinfafang')
  return rowsFor(call, request => isToPay(call, request)).map(row => ({ ...row, Status: row.a_status }))
}

/** Here the remark is the applicant's. */
function showWhole(state: State, request: Request<Bonus>) {
  const { username, a_Remark, Remark, ...row } = showBonus(state, request)
  return {
    ...row,
    Remark: a_Remark,
    aw_Remark: Remark,
    UpdateTime: lastDecision(request)?.at,
    ua_username: nameOf(state, request.applicantId),
    s_username: username,
    up_username: nameOf(state, request.steps[0]!.approverId),
  }
}

function decide(call: MemberCall, ids: number[]) {
  const requests = ids.map(id => one(bonus.all(call.state), id))
  const isAgreed = call.params.number('status') === 1
  if (isAgreed && requests.some(({ facts }) => !facts.amount)) throw new Refusal('请先设置奖金金额')
  decideRequests(call, requests as Request[], isAgreed, call.params.text('remark', ''))
}
