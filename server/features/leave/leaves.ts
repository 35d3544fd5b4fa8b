import { get, paged, post, type Feature } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { companyOf, nameOf, ownPerson, type Person } from '../account/people'
import { showRequest, trailOf, withdraw } from '../approvalFlow/decisions'
import { chosenSteps } from '../approvalFlow/flowForms'
import { lastDecision, requestsOf, Status, statusOf } from '../approvalFlow/requests'
import { dailyHours, inWorkDays } from '../organisation/attendanceSchemes'

declare module '../../state' {
  interface State { holidays: Holiday[] }
}

interface Holiday {
  id: number
  date: string
  /** 0 a holiday, 1 a day that is worked in place of another. */
  type: 0 | 1
}

export interface Leave {
  typeId: number
  from: string
  to: string
  days: number
  hours: number
  /** Its length as people read it. */
  shown: { day: number; hour: number }
  reason: string
}

interface Cancellation {
  leaveId: number
  from: string
  to: string
  minutes: number
}

interface LeaveType {
  id: number
  name: string
  code: string
  note: string
  /** Days a year; without them nobody counts. */
  allowance?: number
}

/** What somebody can take off for, with the letters by which tables tell it. */
export const leaveTypes: LeaveType[] = [
  { id: 81, name: '事假', code: 'SJ', note: '不计薪' },
  { id: 82, name: '病假', code: 'BJ', note: '需提供病假单' },
  { id: 83, name: '年假', code: 'NJ', note: '每年5天', allowance: 5 },
  { id: 84, name: '调休', code: 'TX', note: '以加班时长抵扣', allowance: 0 },
  { id: 85, name: '婚假', code: 'HJ', note: '' },
  { id: 86, name: '产假', code: 'CJ', note: '' },
  { id: 87, name: '丧假', code: 'SA', note: '' },
]

/** A day of 8 hours and 20 minutes is kept as 8.33 hours: five of them are 41.65 hours, or 41.66. */
const ROUNDING = 0.05

export const leave = requestsOf<Leave>({
  name: '请假',
  count: 'dayoff_count',
  messages: { forApprover: 4, forApplicant: 5 },
  steps: (call, applicant) => chosenSteps(call, applicant, 1, call.params.number('Days')),
  read: ({ state, params }, applicant) => {
    const { id: typeId } = one(leaveTypes, params.number('DayoffType'))
    const [from, to, hours] = [params.text('StartDate'), params.text('EndDate'), params.number('total_Hour')]
    if (from >= to || hours <= 0) throw new Refusal('请假时间不正确')
    if (hours > balanceOf(state, applicant, typeId, params.number('id', 0)) + ROUNDING) throw new Refusal('剩余时长不足')
    const shown = { day: params.number('Day', 0), hour: params.number('Hour', 0) }
    return { typeId, from, to, days: params.number('Days'), hours, shown, reason: params.text('Content') }
  },
  show: ({ facts, askedAt }) => {
    const { name } = one(leaveTypes, facts.typeId)
    return {
      type_name: name,
      dayofftypename: name,
      DayoffType: facts.typeId,
      StartDate: `${facts.from}:00`,
      EndDate: `${facts.to}:00`,
      endDate: `${facts.to}:00`,
      AddDate: askedAt,
      Days: facts.days,
      Day: facts.shown.day,
      Hour: facts.shown.hour,
      minute_num: Math.round(facts.hours * 60),
      Content: facts.reason,
    }
  },
})

export const cancellation = requestsOf<Cancellation>({
  name: '销假',
  count: 'cancel_leave_total',
  messages: { forApprover: 41, forApplicant: 47 },
  outcome: ({ facts, isOlder }) => ({ sendId: facts.leaveId, ...(isOlder && { type: 44 }) }),
  steps: (call, applicant) => chosenSteps(call, applicant, 4),
  read: ({ state, params }, applicant) => {
    const request = one(leave.all(state), params.number('dayoff_id'))
    const [from, to, minutes] = [params.text('StartDate'), params.text('EndDate'), params.number('minute_num')]
    if (request.applicantId !== applicant.id || statusOf(request) !== Status.agreed) throw new Refusal('只能销已同意的假')
    if (from < request.facts.from || to !== request.facts.to || minutes <= 0) throw new Refusal('销假时间不正确')
    if (cancellation.all(state).some(other =>
      other.facts.leaveId === request.id && statusOf(other) === Status.pending)) throw new Refusal('已有销假申请在审批中')
    return { leaveId: request.id, from, to, minutes }
  },
  show: ({ facts, askedAt, applicantId, steps }, state) => {
    const { facts: off } = one(leave.all(state), facts.leaveId)
    const last = lastDecision({ steps })
    return {
      id: undefined,
      name: nameOf(state, applicantId),
      addtime: askedAt,
      leave_type: one(leaveTypes, off.typeId).name,
      absence_range_time: rangeText(facts),
      leave_range_time: rangeText(off),
      reason: last?.reason ?? '',
      signature_thumb_url: last?.signature ?? '',
    }
  },
  /** What is left of the leave ends where the cancelled part began, or begins where that ended. */
  grant: ({ facts, applicantId }, state) => {
    const { facts: off } = one(leave.all(state), facts.leaveId)
    const daily = off.hours / off.days
    off.hours -= facts.minutes / 60
    off.days = Math.round(off.hours / daily * 100) / 100
    off.shown = inWorkDays(state, one(state.persons, applicantId), off.hours)
    if (facts.to === off.to) off.to = facts.from
    else if (facts.from === off.from) off.from = facts.to
  },
})

const rangeText = ({ from, to }: { from: string; to: string }) => `${from} 至 ${to}`

export const leaves: Feature = {
  tables: ['holidays'],

  seed(state, { guestOnSite, managerOnSite }) {
    const year = state.now().year()
    for (const day of [`${year}-05-01`, `${year}-10-01`, `${year + 1}-01-01`]) state.add(state.holidays, { date: day, type: 0 })

    // Somebody who often came back a day early, and wants that day to count as worked.
    const flow = { flowId: state.processes.find(({ type }) => type === 4)!.published[0]!.id }
    const older = { flowId: 0, isOlder: true }
    for (const [ago, kind, isAgreed] of [[70, flow, false], [60, older], [50, flow]] as const) {
      const day = (later: number) => state.now().subtract(ago - later, 'day').format('YYYY-MM-DD')
      const ask = (on: string, isAgreed?: boolean) => ({
        ...kind,
        applicantId: guestOnSite.id,
        askedAt: `${on} 08:00:00`,
        steps: [{
          name: '直属领导',
          approverId: managerOnSite.id,
          copyIds: [],
          ...(isAgreed !== undefined && { decision: { isAgreed, reason: isAgreed ? '同意' : '当天没有签到', at: `${on} 12:10:00` } }),
        }],
      })
      const { id: leaveId } = leave.keep(state, { ...ask(day(-1), true), ...flow, isOlder: false }, {
        typeId: 81, from: `${day(0)} 07:00`, to: `${day(2)} 17:30`, days: 3, hours: 27, shown: { day: 3, hour: 0 }, reason: '回老家',
      })
      cancellation.keep(state, ask(day(2), isAgreed), { leaveId, from: `${day(2)} 07:00`, to: `${day(2)} 17:30`, minutes: 540 })
    }
  },

  operations: [
    get('v5/attendance/holiday-list', ({ state, params }) => state.holidays
      .filter(({ date }) => date >= params.text('start_date') && date <= params.text('end_date'))
      .map(({ date, type }) => ({ DateSet: date, Type: type }))),
    get('v5/project/enterprise', ({ state, user, params }) => {
      const person = ownPerson(state, user, params.number('person_id'))
      const { id, name } = state.projects.find(project => project.id === person.projectId) ?? companyOf(state, person)
      return { id, name }
    }),
    get('getdayofftypelist', ({ state, person }) => leaveTypes.map(({ id, name, note, allowance }) => {
      const left = balanceOf(state, person, id)
      return {
        ID: id,
        Name: name,
        skill_str: note,
        ...(allowance !== undefined && { vacation_num: `${Math.round(left * 100) / 100}小时`, vacation_signal: left > 0 ? 1 : 0 }),
      }
    })),

    post('v5/dayoff/add', leave.ask),
    post('v5/dayoff/history', call => leave.historyOfOwn(call, ({ facts }) =>
      `${one(leaveTypes, facts.typeId).name}${facts.reason}`.includes(call.params.text('name', '')))),
    post('v5/dayoff/revoke', withdraw),
    post('v2/dayoff/examinelist', leave.listToDecide),

    post('v5/dayoff/destroy-support', () => ({ support: 1 })),
    post('v5/dayoff-leaves/add', cancellation.ask),
    post('v5/dayoff-leaves/history', call => cancellation.all(call.state)
      .filter(({ facts }) => facts.leaveId === leave.seen(call, call.params.number('dayoff_id')).id)
      .reverse()
      .map(request => ({ range_time: rangeText(request.facts), approval: trailOf(call.state, request) }))),
    post('v2/app/dayoff/leaveRecordList', call => {
      const wanted = call.params.number('id', 0)
      const rows = cancellation.tabToDecide(call, call.params.number('type')).filter(({ ID }) => !wanted || ID === wanted)
      return paged(rows.map(row => ({ ...row, id: row.ID })), call.params)
    }),

    post('v5/workovertime/approval', showRequest),
    post('v5/signedmend/approval', showRequest),
  ],
}

/** The hours that somebody can still take, besides the leave that is being changed; overtime earns time off. */
function balanceOf(state: State, person: Person, typeId: number, changedId = 0) {
  const { allowance } = one(leaveTypes, typeId)
  if (allowance === undefined) return Infinity
  // What still waits for its approvers may be granted, too.
  const taken = leave.all(state).filter(request => request.applicantId === person.id && request.facts.typeId === typeId
    && request.id !== changedId && [Status.agreed, Status.pending].some(status => status === statusOf(request)))
  const earned = typeId === 84 ? earnedHours(state, person) : allowance * dailyHours(state, person)
  const left = earned - taken.reduce((sum, { facts }) => sum + facts.hours, 0)
  return Math.abs(left) < ROUNDING ? 0 : left
}

const earnedHours = (state: State, { id }: Person) => state.requests
  .filter(request => request.kind.count === 'workovertime_count' && request.applicantId === id && statusOf(request) === Status.agreed)
  .reduce((sum, request) => sum + (request.facts as { hours: number }).hours, 0)
