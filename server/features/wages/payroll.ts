import dayjs from 'dayjs'
import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, personsOf, type Person } from '../account/people'
import { leave } from '../leave/leaves'
import { isWorkday, leavesOn, takesHours } from '../leave/workDays'
import { mustUse } from '../organisation/menu'
import { datesIn, dayOf, workedMinutes, type SignIn } from '../signIn/attendance'
import { nameCard } from './colleagues'
import { payOf, payOn, salaryTypes, typeIn, type Pay, type SalaryType } from './pay'

declare module '../../state' {
  interface State { payrolls: Payroll[] }
}

/** What several people are paid for the days up to one. It stays as it was worked out, whatever they earn later. */
interface Payroll {
  id: number
  companyId: number
  type: SalaryType
  madeAt: string
  to: string
  sentAt?: string
  slips: Slip[]
}

/** Amounts in cents. */
interface Slip {
  identityId: number
  from: string
  /** Whose shift wasn't over: the next run pays them. */
  openDays: string[]
  /** That brought nothing: the next run pays those that were put right since. */
  missedDays: string[]
  dueDays: number
  casual: number
  sick: number
  absent: number
  workedDays: number
  workedHours: number
  allowanceDay: number
  allowanceMonth: number
  total: number
}

export const payroll: Feature = {
  tables: ['payrolls'],

  seed(state, { contractor, workerOnSite, guestOnSite, managerInOffice }) {
    const make = (type: SalaryType, people: Person[], days: number, sentAt?: string) => state.add<Payroll>(state.payrolls, {
      companyId: contractor.id,
      type,
      madeAt: state.ago(days),
      to: state.ago(days + 1).slice(0, 10),
      sentAt,
      slips: people.map(({ identityId }) => slipOf(state, identityId, state.ago(days + 1).slice(0, 10))),
    })
    make(0, [managerInOffice], 32, state.ago(31))
    make(1, [workerOnSite], 2, state.ago(1))
    make(2, [guestOnSite], 1)
    make(0, [managerInOffice], 1)
  },

  operations: [
    get('salary/salarytypeuserlist', call => {
      mustUse(call, 'gongzijisuan')
      return payable(call).map(({ id, leftAt }) => {
        const { ID, username } = nameCard(call.state, id)
        return { ID, username: leftAt ? `${username}（已离职）` : username }
      })
    }),
    post('salary/addpay', call => {
      mustUse(call, 'gongzijisuan')
      const { state, person, params } = call
      const members = payable(call)
      const ids = params.numbers('userid')
      const to = dayjs(params.text('endtime')).format(DAY)
      if (!ids.length || !ids.every(id => members.some(({ userId }) => userId === id))) throw new Refusal('参与人员不属于该薪资组')
      if (!(to <= state.now().format(DAY))) throw new Refusal('截止日期不能晚于今天')
      state.add<Payroll>(state.payrolls, {
        companyId: companyOf(state, person).id,
        type: typeIn(call),
        madeAt: state.now().format(TIME),
        to,
        slips: members.filter(({ userId }) => ids.includes(userId)).map(({ id }) => slipOf(state, id, to)),
      })
    }),
    get('salary/paylist', call => {
      mustUse(call, 'gongzijisuan')
      const search = call.params.text('type', '')
      return payrollsOf(call).filter(({ type }) => salaryTypes[type]!.includes(search)).reverse().map(run => ({
        ID: run.id,
        SalaryType: run.type,
        MakeDate: run.madeAt,
        Number: run.slips.length,
        DateEnd: `${run.to} 00:00:00`,
        IsCheck: run.sentAt ? 1 : 0,
      }))
    }),
    get('salary/payone', call => {
      mustUse(call, 'gongzijisuan')
      const run = one(payrollsOf(call), call.params.number('id'))
      return run.slips.map(slip => showSlip(call.state, run, slip))
    }),
    post('salary/paycheck', call => {
      mustUse(call, 'gongzijisuan')
      const run = one(payrollsOf(call), call.params.number('id'))
      if (run.sentAt) throw new Refusal('工资条已发送')
      run.sentAt = call.state.now().format(TIME)
    }),
    get('salary/payuserlist', call => payrollsOf(call).filter(({ sentAt }) => sentAt).reverse().flatMap(run => run.slips
      .filter(({ identityId }) => identityId === call.person.identityId)
      .map(slip => showSlip(call.state, run, slip)))),
  ],
}

const payrollsOf = ({ state, person }: MemberCall) =>
  state.payrolls.filter(({ companyId }) => companyId === companyOf(state, person).id)

/** Whoever has left is paid for the last days. */
function payable(call: MemberCall) {
  const { state, person } = call
  return state.identities.filter(({ id, companyId, leftAt }) => companyId === companyOf(state, person).id
    && payOf(state, id)?.type === typeIn(call)
    && (!leftAt || unpaidDays(state, id, leftAt.slice(0, 10)).days.length))
}

const HOURS_A_DAY = 8
const DAY = 'YYYY-MM-DD'
function datesBetween(from: string, to: string) {
  const days = dayjs(to).startOf('day').diff(dayjs(from).startOf('day'), 'day')
  return Array.from({ length: days + 1 }, (_, day) => dayjs(from).add(day, 'day').format(DAY))
}
const monthOf = (date: string) => date.slice(0, 7)

function showSlip(state: State, { type, to }: Payroll, slip: Slip) {
  const { username } = nameCard(state, slip.identityId)
  return {
    username,
    SalaryType: type,
    DateStart: `${slip.from} 00:00:00`,
    DateEnd: `${to} 00:00:00`,
    MonthWorkDays: type === 2 ? slip.dueDays * HOURS_A_DAY : slip.dueDays,
    CasualLeaveDays: slip.casual,
    SickLeaveDays: slip.sick,
    AbsentDays: slip.absent,
    WorkTimeCount: type === 2 ? slip.workedHours : slip.workedDays,
    AllowanceDayCal: slip.allowanceDay / 100,
    AllowanceMonthCal: slip.allowanceMonth / 100,
    AllowanceTol: (slip.allowanceDay + slip.allowanceMonth) / 100,
    SalaryCal: slip.total / 100,
  }
}

/** From the first of the month, or from where the last run has ended, with what that has left open. */
function unpaidDays(state: State, identityId: number, to: string) {
  const earlier = state.payrolls.flatMap(run =>
    run.slips.filter(slip => slip.identityId === identityId).map(slip => ({ ...slip, to: run.to })))
  const paidUpTo = earlier.map(run => run.to).sort().at(-1)
  const from = paidUpTo ? dayjs(paidUpTo).add(1, 'day') : dayjs(to).startOf('month')
  const count = Math.max(0, dayjs(to).diff(from, 'day') + 1)
  const { openDays = [], missedDays = [] } = earlier.at(-1) ?? {}
  return { days: [...openDays, ...Array.from({ length: count }, (_, day) => from.add(day, 'day').format(DAY))], missedDays }
}

const isRejected = ({ check, review }: SignIn) => check?.isAgreed === false || review?.isOnDuty === false

/** What the reviewer has settled holds. */
const paidMinutes = (shift: SignIn) => (shift.review ? Math.round(shift.review.hours * 60) : workedMinutes(shift))

/** No day is paid twice, and none before it is over. */
function slipOf(state: State, identityId: number, until: string): Slip {
  const identity = one(state.identities, identityId)
  const to = [until, identity.leftAt?.slice(0, 10) ?? until].sort()[0]!
  const { days: unpaid, missedDays } = unpaidDays(state, identityId, to)

  const places = state.persons.filter(person => person.identityId === identityId)
  const place = personsOf(state, identity)[0] ?? places[0]!
  // What somebody forgot to end before they left stays without an end.
  const shifts = state.signIns.filter(({ personId, end }) => places.some(({ id }) => id === personId) && (end || !identity.leftAt))
  const shiftsOn = (date: string) => shifts.filter(shift => dayOf(shift) === date)
  const isOpen = (date: string) => {
    const ofDay = shiftsOn(date)
    // Today's may be yet to come, but not that of office people, who never sign in.
    return ofDay.length ? ofDay.some(({ end }) => !end) : shifts.length > 0 && date === state.now().format(DAY)
  }
  const corrected = missedDays.filter(date => date <= to && !isOpen(date) && shiftsOn(date).some(shift => !isRejected(shift)))
  if (!corrected.length && !unpaid.some(date => date <= to)) {
    throw new Refusal(`${nameCard(state, identityId).username}截至该日的工资已计算`)
  }
  const dates = [...corrected, ...unpaid.filter(date => date <= to && !isOpen(date))].sort()
  const isDue = (date: string) => isWorkday(state, place, date)
  const due = dates.filter(isDue)
  /** How much of a day somebody was off for a reason: a leave of two hours takes no whole day. */
  const partOff = (typeId: number, date: string) => Math.min(1, leave.granted(state)
    .filter(request => request.facts.typeId === typeId && takesHours(state, places, date, request))
    .reduce((sum, { facts: { from, to, days } }) =>
      sum + days / datesBetween(from, to).filter(isDue).length, 0))
  const sick = due.filter(date => partOff(82, date))
  const signIns = shifts.filter(shift => dates.includes(dayOf(shift)) && !isRejected(shift))
  const attended = [...new Set(signIns.map(dayOf))].sort()
  // Office people sign in hardly ever, and newcomers are due from their first day.
  const monthBefore = dayjs(dates[0]).subtract(1, 'month').format(DAY)
  const begun = places.some(({ projectId }) => projectId) && shifts.map(dayOf).filter(date => date > monthBefore).sort()[0]
  const absent = begun
    ? due.filter(date => date >= begun && !attended.includes(date) && !leavesOn(state, places, date).length)
    : []
  const present = due.filter(date => partOff(81, date) < 1 && !absent.includes(date))
  const inHours = (date: string) => 1 - partOff(81, date)
  const minutesOf = (days: typeof signIns) => days.reduce((sum, signIn) => sum + paidMinutes(signIn), 0)

  /** Each day by the pay that holds on it, in cents. */
  const sumOver = (days: string[], amountOf: (pay: Pay, date: string) => number) => Math.round(days.reduce((sum, date) => {
    const pay = payOn(state, identityId, date)
    return sum + (pay ? amountOf(pay, date) : 0)
  }, 0))
  const dueInMonth = new Map([...new Set(dates.map(monthOf))].map(month => [month, datesIn(month).filter(isDue).length]))
  const partOfMonth = (cents: number, date: string) => cents / (dueInMonth.get(monthOf(date)) || 1)
  const earnedOn = (days: string[]) => sumOver(days, ({ type, salary }, date) => ({
    0: () => (present.includes(date) ? partOfMonth(salary, date) * inHours(date) : 0),
    1: () => (attended.includes(date) ? salary : 0),
    2: () => salary * minutesOf(signIns.filter(signIn => dayOf(signIn) === date)) / 60,
    3: () => (present.includes(date) ? partOfMonth(salary / 12, date) * inHours(date) : 0),
  })[type]())
  const allowances = {
    allowanceDay: sumOver(present.filter(date => !sick.includes(date)), pay => pay.allowanceDay),
    // A day that was missed has brought its part already.
    allowanceMonth: sumOver(due.filter(date => !corrected.includes(date)), (pay, date) => partOfMonth(pay.allowanceMonth, date)),
  }
  return {
    identityId,
    from: dates[0] ?? unpaid[0]!,
    openDays: unpaid.filter(date => !dates.includes(date)),
    missedDays: [...missedDays, ...dates].filter(date => !attended.includes(date) && !earnedOn([date])),
    dueDays: due.length,
    casual: Math.round(due.reduce((sum, date) => sum + partOff(81, date), 0) * 100) / 100,
    sick: sick.length,
    absent: absent.length,
    workedDays: attended.length,
    workedHours: Math.round(minutesOf(signIns) / 0.6) / 100,
    ...allowances,
    total: earnedOn(dates) + allowances.allowanceDay + allowances.allowanceMonth,
  }
}
