import { get, type Feature, type MemberCall } from '../../feature'
import { one, type State } from '../../state'
import { nameOf } from '../account/people'
import { deviceCost, deviceCostTypes } from '../devices/deviceCosts'
import { centsOf, expense, showClaim, type Claim } from '../expenses/expenses'
import { categories, categoryText, isLoan } from '../expenses/kinds'
import { describeLine, lineWith } from '../materials/applications'
import { showUse } from '../materials/receiving'
import type { Project } from '../organisation/organisation'
import { projectSeen, seenProject } from '../project/projectFiles'

declare module '../../state' {
  interface State { wageMonths: WageMonth[] }
}

/** What a project has paid its people for a month. */
interface WageMonth {
  id: number
  projectId: number
  /** "YYYY-MM" */
  month: string
  wages: { personId: number; full: number; attended: number; money: number }[]
}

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

const labour = (state: State, { id }: Project) => state.wageMonths.filter(({ projectId }) => projectId === id)
const wagesOf = ({ wages }: WageMonth) => sumOf(wages.map(({ money }) => money))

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
  tables: ['wageMonths'],

  seed(state, { housing, workerOnSite, guestOnSite, foremanOnSite }) {
    for (const ago of [2, 1]) {
      state.add<WageMonth>(state.wageMonths, {
        projectId: housing.id,
        month: state.now().subtract(ago, 'month').format('YYYY-MM'),
        wages: [[foremanOnSite, 420], [workerOnSite, 350], [guestOnSite, 335.5]].map(([person, daily], index) => {
          const attended = 26 - index - ago
          return { personId: (person as typeof workerOnSite).id, full: 26, attended, money: attended * (daily as number) }
        }),
      })
    }
  },

  operations: [
    get('userworkmonth/cost', ofProject((state, project) => labour(state, project).map(month =>
      ({ id: month.id, time: month.month, num: month.wages.reduce((sum, { attended }) => sum + attended, 0), total: wagesOf(month) })))),
    get('userworkmonth/detail', call => {
      const { state, params } = call
      const month = one(state.wageMonths, params.number('id'))
      projectSeen(call, month.projectId)
      return month.wages.map(({ personId, full, attended, money }) =>
        ({ username: nameOf(state, personId), full, attendance_day: attended, money }))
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
