import dayjs from 'dayjs'
import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, personsOf, type Person } from '../account/people'
import { leavesOn, startOfWork } from '../attendanceTables/monthTables'
import { schemeOf } from '../organisation/attendanceSchemes'
import { mustUse } from '../organisation/menu'
import { datesIn, dayOf, workedMinutes } from '../signIn/attendance'
import { memberWith, membersOf, nameCard } from './colleagues'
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
      return membersIn(call).map(({ id }) => nameCard(call.state, id))
    }),
    post('salary/addpay', call => {
      mustUse(call, 'gongzijisuan')
      const { state, person, params } = call
      const ids = new Set(params.numbers('userid').map(id => memberWith(call, id).id))
      const to = dayjs(params.text('endtime')).format(DAY)
      if (!ids.size || membersIn(call).filter(({ id }) => ids.has(id)).length < ids.size) throw new Refusal('参与人员不属于该薪资组')
      if (!(to <= state.now().format(DAY))) throw new Refusal('截止日期不能晚于今天')
      state.add<Payroll>(state.payrolls, {
        companyId: companyOf(state, person).id,
        type: typeIn(call),
        madeAt: state.now().format(TIME),
        to,
        slips: [...ids].map(id => slipOf(state, id, to)),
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

const membersIn = (call: MemberCall) => membersOf(call).filter(({ id }) => payOf(call.state, id)?.type === typeIn(call))

const HOURS_A_DAY = 8
const DAY = 'YYYY-MM-DD'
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
    run.slips.filter(slip => slip.identityId === identityId).map(({ openDays }) => ({ to: run.to, openDays })))
  const paidUpTo = earlier.map(run => run.to).sort().at(-1)
  const from = paidUpTo ? dayjs(paidUpTo).add(1, 'day') : dayjs(to).startOf('month')
  const count = Math.max(0, dayjs(to).diff(from, 'day') + 1)
  return [...earlier.at(-1)?.openDays ?? [], ...Array.from({ length: count }, (_, day) => from.add(day, 'day').format(DAY))]
}

/** No day is paid twice, and none before it is over. */
function slipOf(state: State, identityId: number, to: string): Slip {
  const unpaid = unpaidDays(state, identityId, to)
  if (!unpaid.some(date => date <= to)) throw new Refusal(`${nameCard(state, identityId).username}截至该日的工资已计算`)

  const places = personsOf(state, one(state.identities, identityId))
  const shifts = state.signIns.filter(({ personId }) => places.some(({ id }) => id === personId))
  const isOpen = (date: string) => {
    const ofDay = shifts.filter(shift => dayOf(shift) === date)
    // Today's may be yet to come, but not that of office people, who never sign in.
    return ofDay.length ? ofDay.some(({ end }) => !end) : shifts.length > 0 && date === state.now().format(DAY)
  }
  const dates = unpaid.filter(date => date <= to && !isOpen(date))
  const isDue = (date: string) => Boolean(startOfWork(state, schemeOf(state, places[0]!), date))
  const due = dates.filter(isDue)
  const daysOff = (typeId: number) => due.filter(date => leavesOn(state, places, date).some(({ id }) => id === typeId))
  const [casual, sick] = [daysOff(81), daysOff(82)]
  const signIns = shifts.filter(shift => dates.includes(dayOf(shift)))
  const attended = [...new Set(signIns.map(dayOf))].sort()
  // Office people don't sign in, and newcomers are due from their first day.
  const [begun] = attended
  const absent = begun
    ? due.filter(date => date > begun && !attended.includes(date) && !leavesOn(state, places, date).length)
    : []
  const present = due.filter(date => !casual.includes(date) && !absent.includes(date))
  const minutesOf = (days: typeof signIns) => days.reduce((sum, signIn) => sum + workedMinutes(signIn), 0)

  /** Each day by the pay that holds on it, in cents. */
  const sumOver = (days: string[], amountOf: (pay: Pay, date: string) => number) => Math.round(days.reduce((sum, date) => {
    const pay = payOn(state, identityId, date)
    return sum + (pay ? amountOf(pay, date) : 0)
  }, 0))
  const dueInMonth = new Map([...new Set(dates.map(monthOf))].map(month => [month, datesIn(month).filter(isDue).length]))
  const partOfMonth = (cents: number, date: string) => cents / (dueInMonth.get(monthOf(date)) || 1)
  const earned = sumOver(dates, ({ type, salary }, date) => ({
    0: () => (present.includes(date) ? partOfMonth(salary, date) : 0),
    1: () => (attended.includes(date) ? salary : 0),
    2: () => salary * minutesOf(signIns.filter(signIn => dayOf(signIn) === date)) / 60,
    3: () => (present.includes(date) ? partOfMonth(salary / 12, date) : 0),
  })[type]())
  const allowances = {
    allowanceDay: sumOver(present.filter(date => !sick.includes(date)), pay => pay.allowanceDay),
    allowanceMonth: sumOver(due, (pay, date) => partOfMonth(pay.allowanceMonth, date)),
  }
  return {
    identityId,
    from: dates[0] ?? unpaid[0]!,
    openDays: unpaid.filter(date => !dates.includes(date)),
    dueDays: due.length,
    casual: casual.length,
    sick: sick.length,
    absent: absent.length,
    workedDays: attended.length,
    workedHours: Math.round(minutesOf(signIns) / 0.6) / 100,
    ...allowances,
    total: earned + allowances.allowanceDay + allowances.allowanceMonth,
  }
}
