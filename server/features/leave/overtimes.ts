import { get, post, type Feature } from '../../feature'
import { Refusal } from '../../refusal'
import { one } from '../../state'
import { withdraw } from '../approvalFlow/decisions'
import { chosenSteps } from '../approvalFlow/flowForms'
import { lastDecision, requestsOf } from '../approvalFlow/requests'
import { workplaceOf } from '../signIn/signInPlaces'

export interface Overtime {
  from: string
  to: string
  hours: number
  reason: string
}

export const overtime = requestsOf<Overtime>({
  name: '加班',
  count: 'workovertime_count',
  messages: { forApprover: 16, forApplicant: 17 },
  steps: (call, applicant) => chosenSteps(call, applicant, 2),
  read: ({ params }) => {
    const [from, to, hours] = [params.text('StartTime'), params.text('EndTime'), params.number('Days')]
    if (from > to || hours <= 0) throw new Refusal('加班时间不正确')
    return { from, to, hours, reason: params.text('Reason') }
  },
  show: ({ facts, askedAt, applicantId, steps }, state) => ({
    name: workplaceOf(state, one(state.persons, applicantId)).name,
    StartTime: `${facts.from}:00`,
    EndTime: `${facts.to}:00`,
    AddTime: askedAt,
    duration: facts.hours,
    Days: facts.hours,
    Reason: facts.reason,
    Remark: lastDecision({ steps })?.reason ?? '',
  }),
})

export const overtimes: Feature = {
  operations: [
    post('v5/workovertime/add', overtime.ask),
    post('v5/workovertime/history', call => overtime.historyOfOwn(call, ({ facts }) =>
      `${facts.from}:00` >= call.params.text('stime', '') && facts.from <= call.params.text('etime', '9'))),
    post('v5/workovertime/revoke', withdraw),
    get('workovertime/examinelist', overtime.listToDecide),
  ],
}
