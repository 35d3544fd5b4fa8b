import dayjs from 'dayjs'
import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, type Identity, type Person } from '../account/people'
import { sum } from '../devices/amounts'
import { dailyHours } from '../organisation/attendanceSchemes'
import { mustUse } from '../organisation/menu'
import { nameCard } from './colleagues'
import { earnedDays, figures, monthOf, type Day, type Earnings } from './earnings'
import { payOf, salaryTypes, typeIn, type SalaryType } from './pay'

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

/** What its days have brought, less what earlier slips have paid for them. */
interface Slip extends Earnings {
  identityId: number
  /** The month with which their payrolls begin. */
  since: string
  from: string
  days: Record<string, Day>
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
      slips: people.flatMap(({ identityId }) => slipOf(state, one(state.identities, identityId), state.ago(days + 1)) ?? []),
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
      const to = dayjs(params.text('endtime')).format('YYYY-MM-DD')
      if (!ids.length || !ids.every(id => members.some(({ userId }) => userId === id))) throw new Refusal('参与人员不属于该薪资组')
      if (!(to <= state.now().format('YYYY-MM-DD'))) throw new Refusal('截止日期不能晚于今天')
      const slips = members.filter(({ userId }) => ids.includes(userId)).flatMap(member => slipOf(state, member, to) ?? [])
      if (!slips.length) throw new Refusal('截至该日的工资已计算，未签退的除外')
      state.add<Payroll>(state.payrolls, {
        companyId: companyOf(state, person).id,
        type: typeIn(call),
        madeAt: state.now().format(TIME),
        to,
        slips,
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
  return state.identities.filter(identity => identity.companyId === companyOf(state, person).id
    && payOf(state, identity.id)?.type === typeIn(call)
    && (!identity.leftAt || slipOf(state, identity, identity.leftAt)))
}

function showSlip(state: State, { type, to }: Payroll, slip: Slip) {
  const isHourly = type === 2
  const person = state.persons.find(({ identityId }) => identityId === slip.identityId)!
  return {
    username: nameCard(state, slip.identityId).username,
    SalaryType: type,
    DateStart: `${slip.from} 00:00:00`,
    DateEnd: `${to} 00:00:00`,
    MonthWorkDays: isHourly ? slip.dueDays * dailyHours(state, person) : slip.dueDays,
    CasualLeaveDays: slip.casualLeave,
    SickLeaveDays: slip.sickLeave,
    AbsentDays: slip.absentDays,
    WorkTimeCount: isHourly ? slip.workedHours : slip.workedDays,
    AllowanceDayCal: slip.allowanceDay,
    AllowanceMonthCal: slip.allowanceMonth,
    AllowanceTol: sum([slip.allowanceDay, slip.allowanceMonth]),
    SalaryCal: slip.total,
  }
}

/** Pays each day once it is over, and later only the difference that was put right. Nothing where there is neither. */
function slipOf(state: State, identity: Identity, until: string): Slip | undefined {
  const to = [until, identity.leftAt ?? until].sort()[0]!
  const earlier = state.payrolls.flatMap(({ slips }) => slips.filter(({ identityId }) => identityId === identity.id))
  const months = earlier.length ? earlier.map(({ since }) => since) : monthsOfGroup(state, identity)
  const since = [monthOf(to), ...months].sort()[0]!

  const paid = paidDays(earlier)
  const days = Object.fromEntries(Object.entries(earnedDays(state, identity, `${since}-01`, to))
    .filter(([date, { records }]) => records !== paid[date]?.records))

  const [before, after] = [totalsOf(paid), totalsOf({ ...paid, ...days })]
  const added = figures.map((name, index) => [name, (after[index]! - before[index]!) / 100] as const)
  if (!added.some(([, figure]) => figure)) return
  return { identityId: identity.id, since, from: Object.keys(days)[0]!, days, ...Object.fromEntries(added) as Earnings }
}

/** What was put right later holds. */
export const paidDays = (slips: Slip[]): Slip['days'] => Object.assign({}, ...slips.map(({ days }) => days))

/** Each figure in hundredths. Only the whole is rounded, so that a month brings the same however it is split. */
function totalsOf(days: Slip['days']) {
  const all = Object.values(days)
  return figures.map(name => Math.round(all.reduce((sum, day) => sum + day[name], 0) * 100))
}

/** Whoever comes later is paid from the first day on, however many payrolls there were since. */
const monthsOfGroup = (state: State, { id, companyId }: Identity) => state.payrolls
  .filter(run => run.companyId === companyId && run.type === payOf(state, id)?.type)
  .map(({ to }) => monthOf(to))
