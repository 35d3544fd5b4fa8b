import dayjs from 'dayjs'
import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, type Person } from '../account/people'
import { mustUse } from '../organisation/menu'
import { nameCard } from './colleagues'
import { datesBetween, earnedOn, monthBefore, monthOf, partsOf, type Day, type Earnings } from './earnings'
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
  /** Where the first of all began. */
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
      slips: people.flatMap(({ identityId }) => slipOf(state, identityId, state.ago(days + 1).slice(0, 10)) ?? []),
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
      const slips = members.filter(({ userId }) => ids.includes(userId)).flatMap(({ id }) => slipOf(state, id, to) ?? [])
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
  return state.identities.filter(({ id, companyId, leftAt }) => companyId === companyOf(state, person).id
    && payOf(state, id)?.type === typeIn(call)
    && (!leftAt || slipOf(state, id, leftAt)))
}

const HOURS_A_DAY = 8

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

/** Pays each day once it is over, and later only the difference that was put right. Nothing where there is neither. */
function slipOf(state: State, identityId: number, until: string): Slip | undefined {
  const identity = one(state.identities, identityId)
  const to = [until, identity.leftAt?.slice(0, 10) ?? until].sort()[0]!
  const earlier = state.payrolls.flatMap(({ slips }) => slips).filter(slip => slip.identityId === identityId)
  const paid: Slip['days'] = Object.assign({}, ...earlier.map(({ days }) => days))

  // Whoever came last month, perhaps after its payroll, is paid for that, too.
  const { joinedAt } = state.persons.find(person => person.identityId === identityId)!
  const since = earlier[0]?.since ?? (monthOf(joinedAt) === monthBefore(to) ? joinedAt.slice(0, 10) : `${monthOf(to)}-01`)

  const days: Slip['days'] = {}
  for (const date of datesBetween(since, to)) {
    const day = earnedOn(state, identity, date)
    if (day && day.records !== paid[date]?.records) days[date] = day
  }
  const [from] = Object.keys(days)
  if (!from) return

  const added = Object.entries(partsOf).map(([name, parts]) => {
    // Rounded only as a whole: a month brings the same however it is split.
    const sumOf = (days: Slip['days']) =>
      Math.round(Object.values(days).reduce((sum, day) => sum + day[name as keyof Earnings], 0) * parts)
    return [name, (sumOf({ ...paid, ...days }) - sumOf(paid)) / parts]
  })
  return { identityId, since, from, days, ...Object.fromEntries(added) as Earnings }
}
