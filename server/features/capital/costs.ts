import { get, type Feature, type MemberCall } from '../../feature'
import { one, type State } from '../../state'
import { nameOf, type Person } from '../account/people'
import { deviceCost, deviceCostTypes } from '../devices/deviceCosts'
import { centsOf, expense, showClaim, type Claim } from '../expenses/expenses'
import { categories, categoryText, isLoan } from '../expenses/kinds'
import { isWorkday } from '../leave/workDays'
import { describeLine, lineWith } from '../materials/applications'
import { showUse } from '../materials/receiving'
import type { Project } from '../organisation/organisation'
import { projectSeen, seenProject } from '../project/projectFiles'
import { datesIn } from '../signIn/attendance'
import { dayOf } from '../signIn/shifts'
import { isRejected, monthOf } from '../wages/earnings'
import { paidDays } from '../wages/payroll'

const inCents = (money: number) => Math.round(money * 100)
export const sumOf = (amounts: number[]) => amounts.reduce((cents, money) => cents + inCents(money), 0) / 100

interface Group<Row> {
  name: string
  child: Row[]
}

function groupBy<Row>(rows: Row[], nameOf: (row: Row) => string): Group<Row>[] {
  const names = [...new Set(rows.map(nameOf))]
  return names.map(name => ({ name, child: rows.filter(row => nameOf(row) === name) }))
}

/** What somebody was paid for each day of work in a project. One that they began elsewhere counts for where it ended. */
function paidDaysAt(state: State, { id, identityId }: Person) {
  const slips = state.payrolls.flatMap(({ slips }) => slips.filter(slip => slip.identityId === identityId))
  const shifts = state.signIns.filter(shift => one(state.persons, shift.personId).identityId === identityId && !isRejected(shift))
  return Object.entries(paidDays(slips)).filter(([date]) => shifts.filter(shift => dayOf(shift) === date).at(-1)?.personId === id)
}

/** What a project has paid its people, by months. The id of each names both: 1029202612. */
function labour(state: State, { id }: Project) {
  const wages = state.persons.filter(({ projectId }) => projectId === id).flatMap(person =>
    groupBy(paidDaysAt(state, person), ([date]) => monthOf(date)).map(({ name: month, child }) => ({
      month,
      username: nameOf(state, person.id),
      full: datesIn(month).filter(date => isWorkday(state, person, date)).length,
      attendance_day: child.length,
      money: inCents(child.reduce((sum, [, { total }]) => sum + total, 0)) / 100,
    })))
  return groupBy(wages, ({ month }) => month)
    .map(({ name, child }) => ({ id: Number(`${id}${name.replace('-', '')}`), time: name, child }))
    .sort((one, other) => one.id - other.id)
}
const wagesOf = ({ child }: ReturnType<typeof labour>[number]) => sumOf(child.map(({ money }) => money))

const materials = (state: State, { id }: Project) => state.deliveries
  .map(delivery => ({ delivery, ...lineWith(state, delivery.lineId) }))
  .filter(({ request }) => request.projectId === id)
  .map(({ delivery, line }) => ({ line, ...showUse(state, delivery) }))
  .filter(({ num }) => num)
  .map(({ line, num, total, username, addtime }) => {
    const price = Math.round(total / num * 100) / 100
    return { name: describeLine(state, line).typename, ReceiveCount: num, price, total, username, ReceiveTime: addtime }
  })

const devices = (state: State, { id }: Project) => deviceCost.granted(state)
  .filter(({ facts }) => facts.projectId === id)
  .map(({ id, facts, askedAt }) => ({ id, money: facts.money, addtime: askedAt, typename: deviceCostTypes[facts.type - 1]! }))

/** Travelling and the office serve the business, the rest the site itself. */
const isBusiness = ({ group }: { group: string }) => ['办公费用', '差旅费用'].includes(group)

/** The project that bears a claim, where one does. */
const bearerOf = (state: State, { applicantId, facts }: Claim) => facts.project?.id || one(state.persons, applicantId).projectId

const expenses = (state: State, { id }: Project, wanted: typeof isBusiness) => expense.granted(state)
  .filter(claim => bearerOf(state, claim) === id)
  .map(claim => ({ claim, category: one(categories, claim.facts.categoryId) }))
  .filter(({ category }) => wanted(category) && !isLoan(category))
  .map(({ claim, category }) =>
    ({ id: claim.id, typename: categoryText(category), total: centsOf(claim.facts) / 100, addtime: claim.askedAt }))

const isOther = (category: { group: string }) => !isBusiness(category)

export function costsOf(state: State, project: Project) {
  const kinds = {
    user: sumOf(labour(state, project).map(wagesOf)),
    material: sumOf(materials(state, project).map(({ total }) => total)),
    device: sumOf(devices(state, project).map(({ money }) => money)),
    business: sumOf(expenses(state, project, isBusiness).map(({ total }) => total)),
    other: sumOf(expenses(state, project, isOther).map(({ total }) => total)),
  }
  return { ...kinds, total: sumOf(Object.values(kinds)) }
}

const ofProject = <Row>(list: (state: State, project: Project) => Row) => (call: MemberCall) => list(call.state, seenProject(call, 'proid'))

export const projectCosts: Feature = {
  operations: [
    get('userworkmonth/cost', ofProject((state, project) => labour(state, project).map(month =>
      ({ id: month.id, time: month.time, num: month.child.reduce((sum, wage) => sum + wage.attendance_day, 0), total: wagesOf(month) })))),
    get('userworkmonth/detail', call => {
      const id = call.params.number('id')
      return one(labour(call.state, projectSeen(call, Math.floor(id / 1e6))), id).child
    }),
    get('materialdealapply/cost', ofProject((state, project) => groupBy(materials(state, project), ({ name }) => name))),
    get('deviceproject/device', ofProject((state, project) =>
      groupBy(devices(state, project), ({ typename }) => typename).map(({ name, child }) => ({ typename: name, child })))),
    get('expense/business', ofProject((state, project) => groupBy(expenses(state, project, isBusiness), ({ typename }) => typename))),
    get('expense/other', ofProject((state, project) => expenses(state, project, isOther))),
    // Whoever may see what a project costs reads what that was spent on, whoever has asked for it and decided.
    get('expense/info', call => {
      const claim = one(expense.granted(call.state), call.params.number('id'))
      projectSeen(call, bearerOf(call.state, claim))
      return showClaim(call, claim)
    }),
  ],
}
