import dayjs from 'dayjs'
import { post, type Feature } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { mainSeat, nameOf } from '../account/people'
import { decideAll, decideBatch, decideOne, detailOf, groupsOf, isInTurn } from '../approvalFlow/olderDecisions'
import { Status, statusOf, stepInTurn } from '../approvalFlow/requests'
import { cancellation, leave } from '../leave/leaves'
import { overtime } from '../leave/overtimes'
import { datesBetween } from '../leave/workDays'
import { correction } from '../signIn/corrections'

/** Requests from before the company set up its flows: each approver names the next one, or ends the way. */
export const olderRequests: Feature = {
  seed(state, { workerOnSite, managerOnSite }) {
    const day = (ago: number) => state.now().subtract(ago, 'day').format('YYYY-MM-DD')
    const ask = { applicantId: workerOnSite.id, approverId: managerOnSite.id, askedAt: `${day(40)} 08:00:00` }
    leave.keepOlder(state, ask, {
      typeId: 81, from: `${day(39)} 07:00`, to: `${day(39)} 17:30`, days: 1, hours: 9, shown: { day: 1, hour: 0 }, reason: '家中有事',
    })
    overtime.keepOlder(state, ask, { from: `${day(41)} 18:00`, to: `${day(41)} 21:00`, hours: 3, reason: '抢工期' })
    correction.keepOlder(state, ask, {
      workerId: workerOnSite.id, type: 0, from: `${day(42)} 07:00:00`, to: `${day(42)} 17:30:00`, reason: '忘记打卡', contentIds: [42],
    })
  },

  operations: [
    post('v2/app/dayoff/batchApprovalUser', call => groupsOf(call, leave)),
    post('v2/app/workOverTime/batchApprovalUser', call => groupsOf(call, overtime)),
    post('v2/app/dayoff/batch', call => decideBatch(call, leave, call.params.number('type') === 1, call.params.text('reason', ''))),
    post('v2/app/workOverTime/batch', call =>
      decideBatch(call, overtime, call.params.number('status') === 1, call.params.text('remark', ''))),
    post('signedmend/check', call => decideAll(call, correction, [call.params.number('id')], call.params.text('response', ''))),
    post('batch/signedMend', call => decideAll(call, correction, call.params.numbers('id'), call.params.text('remark', ''))),
    post('v2/app/dayoff/batchLeaveRecordSave', call =>
      decideAll(call, cancellation, call.params.numbers('id'), call.params.text('reason', ''))),

    post('v2/app/dayoff/one', call => {
      const request = leave.seen(call, call.params.number('id'))
      return { ...detailOf(call, request), exid: request.id, Answer: isInTurn(call, request) ? null : 1 }
    }),
    post('v2/app/workOverTime/one', call => {
      const request = overtime.seen(call, call.params.number('id'))
      return { ...detailOf(call, request), is_show_submit: isInTurn(call, request) ? 1 : 0 }
    }),
    post('v2/app/dayoff/modifyExamine', call =>
      decideOne(call, leave, call.params.number('answer') === 1, call.params.text('response', ''))),
    post('v2/app/workOverTime/modifyExamine', call =>
      decideOne(call, overtime, call.params.number('status') === 1, call.params.text('remark', ''))),

    ...['v2/app/dayoff/show/:id', 'v2/dayoff/show/:id'].map(path => post(path, call => {
      const request = leave.seen(call, call.params.number('id'))
      const { approverId } = request.steps[0]!
      const managername = nameOf(call.state, approverId)
      return { ...detailOf(call, request), managername, is_show_leave: statusOf(request) === Status.agreed ? 1 : 0 }
    })),
    post('v2/app/dayoff/absenceInfo', call => {
      const { id, steps, facts } = leave.seen(call, call.params.number('dayoff_id'))
      const dates = cancelledDates(call.state, id)
      const examine = steps.map(({ approverId }) => ({ id: approverId, name: nameOf(call.state, approverId) }))
      const notes = dates.length ? Object.fromEntries(dates.map(date => [date, '已销假'])) : []
      return { cancel_leave_date: dates, cancel_leave_date_tag: notes, examine, dayoff_type_id: facts.typeId }
    }),
    post('v2/app/dayoff/absenceStore', call => {
      const { state, person, params } = call
      const request = leave.seen(call, params.number('dayoff_id'))
      const { id: leaveId, facts, applicantId } = request
      const [from, to] = [params.text('leave_start_time').slice(0, 16), params.text('leave_end_time').slice(0, 16)]
      if (applicantId !== person.id || statusOf(request) !== Status.agreed) throw new Refusal('只能销已同意的假')
      if (from < facts.from || to > facts.to || from >= to) throw new Refusal('销假时间不正确')
      const cancelled = cancelledDates(state, leaveId)
      if (datesBetween(from, to).some(date => cancelled.includes(date))) throw new Refusal('所选日期已销假')
      const [first, ...others] = params.numbers('approve_user_id').map(id => one(state.persons, id).id)
      if (!first) throw new Refusal('请选择审批人')
      const share = dayjs(to).diff(from) / dayjs(facts.to).diff(facts.from)
      const { steps } = cancellation.keepOlder(
        state,
        { applicantId, approverId: first, askedAt: state.now().format(TIME) },
        { leaveId, from, to, minutes: Math.round(facts.hours * 60 * share) },
      )
      steps.push(...others.map(approverId => ({ name: '', approverId, copyIds: [] })))
    }),
    post('v2/app/dayoff/leaveRecord', call => {
      const { id } = leave.seen(call, call.params.number('dayoff_id'))
      return cancellation.all(call.state).filter(({ facts }) => facts.leaveId === id).reverse().map(request => ({
        cancel_range_time: `${request.facts.from} 至 ${request.facts.to}`,
        approve_leader: request.steps.map(step => ({
          approve_user_position: mainSeat(call.state, one(call.state.persons, step.approverId)).position,
          approve_user_name: nameOf(call.state, step.approverId),
          status: step.decision ? (step.decision.isAgreed ? 1 : 2) : 0,
          cur_step: step === stepInTurn(request) ? 1 : 0,
          reason: step.decision?.reason ?? '',
          time: step.decision?.at ?? '',
          signature_thumb_url: step.decision?.signature ?? '',
        })),
      }))
    }),
  ],
}

/** The days of a leave that somebody has handed back, or wants to. */
const cancelledDates = (state: State, leaveId: number) => cancellation.all(state)
  .filter(request => request.facts.leaveId === leaveId && [Status.pending, Status.agreed].includes(statusOf(request) as 0))
  .flatMap(({ facts }) => datesBetween(facts.from, facts.to))
