import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { currentPerson, nameOf, type Person } from '../account/people'
import { lastDecision, requestsOf, Status, statusOf, type Request } from '../approvalFlow/requests'
import { decideRequests } from '../approvalFlow/olderDecisions'
import { mustUse } from '../organisation/menu'
import { isTakenOn } from '../siteEntry/siteEntry'
import {
  approverSteps, centsIn, memberToSee, memberWith, membersOf, nameCard, stepOf, tabIn, wageStatus,
} from './colleagues'

/** What somebody is to earn from a day on. Amounts are in cents. */
export interface Pay {
  identityId: number
  /** 0 the first one, 1 a raise, 2 a cut. */
  adjustType: number
  from: string
  type: SalaryType
  salary: number
  allowanceDay: number
  allowanceMonth: number
}

/** By the month, day, hour or year. */
export type SalaryType = 0 | 1 | 2 | 3
export const salaryTypes = ['月薪', '日薪', '时薪', '年薪']
const adjustTypes = ['定薪', '涨薪', '降薪']

export const pay = requestsOf<Pay>({
  name: '工资',
  count: 'salary_count',
  // No page of the app opens for these.
  messages: { forApprover: 50, forApplicant: 50 },
  steps: approverSteps,
  read: call => {
    const { state, params } = call
    const identity = memberWith(call, params.number('userid'))
    const adjustType = params.number('adjusttype', 0)
    const status = payStatus(state, identity.id)
    if (status === 2) throw new Refusal('该员工的工资正在审批中')
    if (status !== Math.sign(adjustType)) throw new Refusal(status ? '该员工已定薪' : '该员工还没有定薪')
    const type = typeIn(call)
    const allowance = (name: string) => (type % 3 || !params.has(name) ? 0 : centsIn(call, name))
    return {
      identityId: identity.id,
      adjustType,
      from: params.text('time'),
      type,
      salary: centsIn(call, 'salary'),
      allowanceDay: allowance('allowanceday'),
      allowanceMonth: allowance('allowancemonth'),
    }
  },
  show: (request, state) => showPay(state, request),
})

const describePay = ({ type, salary, allowanceDay, allowanceMonth }: Pay) => ({
  SalaryType: type,
  SalaryTypeName: salaryTypes[type],
  Salary: salary / 100,
  AllowanceDay: allowanceDay / 100,
  AllowanceMonth: allowanceMonth / 100,
})

export function typeIn({ params }: MemberCall) {
  const type = params.number('type')
  if (!salaryTypes[type]) throw new Refusal('请选择工资类型')
  return type as SalaryType
}

function showPay(state: State, request: AgreedPay) {
  const { ID: UserID, username } = nameCard(state, request.facts.identityId)
  const before = payOf(state, request.facts.identityId, request)
  const decision = lastDecision(request)
  return {
    ID: request.id,
    UserID,
    saID: request.recordId,
    username,
    s_username: username,
    ap_username: nameOf(state, request.applicantId),
    sa_username: nameOf(state, request.steps[0]!.approverId),
    AdjustType: request.facts.adjustType,
    AdjustTypeName: adjustTypes[request.facts.adjustType],
    DateSubmit: request.askedAt,
    DateApply: `${request.facts.from} 00:00:00`,
    ...describePay(request.facts),
    ...(before && { salary: describePay(before) }),
    Status: wageStatus[statusOf(request)],
    Remark: decision?.reason ?? '',
    sa_remark: decision?.reason ?? '',
    UpdateTime: decision?.at,
  }
}

type AgreedPay = Pick<Request<Pay>, 'id' | 'recordId' | 'applicantId' | 'askedAt' | 'steps' | 'facts'>

/** Newest first. */
const paysOf = (state: State, identityId: number): AgreedPay[] =>
  [...pay.all(state).filter(({ facts }) => facts.identityId === identityId), ...contractPays(state, identityId)]
    .sort((one, other) => other.askedAt.localeCompare(one.askedAt))

/** The daily wage that somebody has signed for at the gate holds from that day on. */
const contractPays = (state: State, identityId: number) => state.siteEntries
  .filter(entry => isTakenOn(entry) && Number(entry.facts.wage) && one(state.persons, entry.personId).identityId === identityId)
  .reverse()
  .map(({ personId, registeredAt, decision, facts }): AgreedPay => {
    const approver = one(state.persons, decision?.personId ?? personId)
    const from = registeredAt.slice(0, 10)
    const salary = Math.round(Number(facts.wage) * 100)
    return {
      id: 0,
      recordId: 0,
      applicantId: personId,
      askedAt: registeredAt,
      steps: [stepOf(approver, true, '按劳动合同', decision?.at)],
      facts: { identityId, adjustType: 0, from, type: 1, salary, allowanceDay: 0, allowanceMonth: 0 },
    }
  })

/** What was agreed, the newest first: each holds from its own date on. */
export const agreedPays = (state: State, identityId: number) =>
  paysOf(state, identityId).filter(request => statusOf(request) === Status.agreed)

/** What somebody earns, or earned when a request was made. */
export const payOf = (state: State, identityId: number, before?: AgreedPay) =>
  agreedPays(state, identityId).find(({ id, askedAt }) => !before || (id < before.id && askedAt <= before.askedAt))?.facts

/** 0 none yet, 1 fixed, 2 a change waits. */
const payStatus = (state: State, identityId: number) =>
  (paysOf(state, identityId).some(request => statusOf(request) === Status.pending) ? 2 : payOf(state, identityId) ? 1 : 0)

export const pays: Feature = {
  seed(state, { administrator, managerInOffice, financier, workerOnSite, guestOnSite, foremanOnSite }) {
    const approver = currentPerson(state, administrator)!
    type Asked = Pick<Pay, 'type'> & Partial<Pay> & { yuan: number; isAgreed?: boolean; reason?: string }
    const ask = (days: number, { identityId }: Person, { yuan, isAgreed, reason = '', ...more }: Asked) => pay.keep(state, {
      applicantId: managerInOffice.id,
      askedAt: state.ago(days),
      flowId: 0,
      steps: [stepOf(approver, isAgreed, reason, state.ago(days - 1))],
    }, { identityId, adjustType: 0, from: state.ago(days).slice(0, 10), salary: yuan * 100, allowanceDay: 0, allowanceMonth: 0, ...more })

    ask(200, managerInOffice, { type: 0, yuan: 18000, allowanceDay: 3000, allowanceMonth: 80000, isAgreed: true })
    ask(190, financier, { type: 3, yuan: 216000, allowanceMonth: 60000, isAgreed: true })
    ask(180, workerOnSite, { type: 1, yuan: 380, isAgreed: true, reason: '按班组标准' })
    ask(180, guestOnSite, { type: 2, yuan: 42.5, isAgreed: true })
    ask(170, foremanOnSite, { type: 1, yuan: 450, isAgreed: true })
    ask(60, workerOnSite, { type: 1, yuan: 400, adjustType: 1, isAgreed: true, reason: '表现稳定' })
    ask(20, workerOnSite, { type: 0, yuan: 13000, adjustType: 1, isAgreed: false, reason: '班组统一按日计薪' })
    ask(1, foremanOnSite, { type: 0, yuan: 13500, adjustType: 1, allowanceDay: 2000 })
  },

  operations: [
    get('salary/getuserlist', call => {
      mustUse(call, 'gongziguanli')
      return membersOf(call).map(({ id }) => ({ ...nameCard(call.state, id), status: payStatus(call.state, id) }))
    }),
    get('salary/getsalaryuserlist', call => {
      mustUse(call, 'gongziguanli')
      return membersOf(call).map(({ id }) => {
        const current = payOf(call.state, id)
        return { ...nameCard(call.state, id), salary: current ? describePay(current) : null }
      })
    }),
    get('salary/userone', call => {
      const { id } = memberToSee(call, call.params.number('userid'))
      return records(call, id, request => statusOf(request) === Status.agreed)
    }),

    get('salary/one', call => {
      mustUse(call, 'gongziguanli')
      const current = payOf(call.state, memberWith(call, call.params.number('userid')).id)
      return current ? describePay(current) : null
    }),
    post('salary/addpost', call => {
      mustUse(call, 'gongziguanli')
      pay.ask(call)
    }),
    post('salary/addadjust', call => {
      mustUse(call, 'gongziguanli')
      if (![1, 2].includes(call.params.number('adjusttype'))) throw new Refusal('请选择调薪类型')
      pay.ask(call)
    }),
    get('salary/adjustlist', call => {
      mustUse(call, 'gongziguanli')
      return records(call, memberWith(call, call.params.number('userid')).id, ({ facts }) => facts.adjustType > 0)
    }),
    get('salary/adjustone', call => {
      const { state, person, params } = call
      const request = one(pay.all(state), params.number('id'))
      if (!request.steps.some(({ approverId }) => approverId === person.id)) {
        mustUse(call, 'gongziguanli')
        memberWith(call, nameCard(state, request.facts.identityId).ID)
      }
      return showPay(state, request)
    }),

    get('salary/examine', call => pay.tabToDecide(call, tabIn(call))),
    post('salary/examinecheck', call => decide(call, [call.params.number('said')])),
    post('batch/salary', call => decide(call, call.params.numbers('said'))),
  ],
}

const records = ({ state }: MemberCall, identityId: number, fits: (request: AgreedPay) => boolean) =>
  paysOf(state, identityId).filter(fits).map(request => showPay(state, request))

function decide(call: MemberCall, recordIds: number[]) {
  const requests = recordIds.map(id => pay.all(call.state).find(({ recordId }) => recordId === id))
  if (!requests.length || requests.includes(undefined)) throw new Refusal('记录不存在')
  decideRequests(call, requests as Request[], call.params.number('status') === 1, call.params.text('remark', ''))
}
