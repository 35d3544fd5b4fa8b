import { download, get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { sheetFile } from '../../sheet'
import { one, TIME, type State } from '../../state'
import { nameOf, userOf } from '../account/people'
import { Status, statusOf } from '../approvalFlow/requests'
import { costOf, inUnits } from '../materials/stock'
import { mustUse } from '../organisation/menu'
import { seenProject } from '../project/projectFiles'
import type { SignIn } from '../signIn/attendance'
import { workedMinutes } from '../signIn/shifts'
import { projectsInView } from '../staff/memberProjects'
import { deviceCost } from './deviceCosts'

declare module '../../state' {
  interface State { periodicReports: PeriodicReport[] }
}

/** What has gone into a project over some days. Its figures are worked out when somebody reads it. */
interface PeriodicReport {
  id: number
  projectId: number
  /** From daily to yearly. */
  type: number
  from: string
  to: string
  addedAt: string
  hasWork: boolean
  hasMaterials: boolean
  hasDevices: boolean
}

/** How many days each type looks back. */
const lengths = [1, 7, 10, 30, 90, 182, 365]

export const periodicReports: Feature = {
  tables: ['periodicReports'],

  seed(state, { housing }) {
    const all = { hasWork: true, hasMaterials: true, hasDevices: true }
    state.add(state.periodicReports, { projectId: housing.id, type: 4, ...daysOf(state, 4), addedAt: state.ago(1), ...all })
  },

  operations: [
    post('project/addreport', call => {
      mustUse(call, 'shengchanguanli')
      const { state, params } = call
      const type = params.number('type')
      state.add(state.periodicReports, {
        projectId: seenProject(call, 'proid').id,
        type,
        ...daysOf(state, type),
        addedAt: state.now().format(TIME),
        hasWork: params.number('workerdata') === 1,
        hasMaterials: params.number('materialcount') === 1,
        hasDevices: params.number('isdevicedata') === 1,
      })
    }),
    get('project/getprocesslist', call => {
      const search = call.params.text('search', '')
      return reportsInView(call).reverse().map(report => describe(call.state, report)).filter(({ proname }) => proname.includes(search))
    }),
    get('project/oneprocess', read),

    download('excel/oneprocess', call => {
      const { proname, StartTime, EndTime, tworker, material, deviceinout } = read(call)
      return sheetFile(`${proname}进度报表`, [
        [proname, StartTime, EndTime],
        ['姓名', '电话', '日工', '时工'],
        ...tworker.map(row => [row.username, row.Phone, ...(row.WorkerType ? ['', row.TimeCount] : [row.TimeCount, ''])]),
        ['类别', '用量', '单价', '合计'],
        ...material.map(row => [row.MaterialTypeName, row.OutCount, row.Price, row.Total]),
        ['类别', '进场', '出场', '合计'],
        ...deviceinout.map(row => [row.DeviceType ? 'Quorrin' : 'Mervolt', row.InCost, row.OutCost, row.OtherCost]),
      ])
    }),
  ],
}

const daysOf = (state: State, type: number) => {
  const length = lengths[type]
  if (!length) throw new Refusal('请选择报表')
  return { from: state.now().subtract(length - 1, 'day').format('YYYY-MM-DD'), to: state.now().format('YYYY-MM-DD') }
}

function reportsInView(call: MemberCall) {
  mustUse(call, 'shengchanguanli')
  const projects = projectsInView(call.state, call.person)
  return call.state.periodicReports.filter(({ projectId }) => projects.some(({ id }) => id === projectId))
}

const describe = (state: State, { id, projectId, type, from, to, addedAt }: PeriodicReport) =>
  ({ ID: id, ReportType: type, addtime: addedAt, proname: one(state.projects, projectId).name, StartTime: from, EndTime: to })

function read(call: MemberCall) {
  const { state, params } = call
  const report = one(reportsInView(call), params.number('id'))
  const isThen = (at: string) => at.slice(0, 10) >= report.from && at.slice(0, 10) <= report.to
  return {
    ...describe(state, report),
    HasWorkerData: Number(report.hasWork),
    HasMaterialCount: Number(report.hasMaterials),
    IsDeviceData: Number(report.hasDevices),
    tworker: report.hasWork ? workIn(state, report, isThen) : [],
    material: report.hasMaterials ? materialsIn(state, report, isThen) : [],
    deviceinout: report.hasDevices ? devicesIn(state, report, isThen) : [],
  }
}

type IsThen = (at: string) => boolean
type About = Pick<PeriodicReport, 'projectId'>

/** Whoever signs in with a crew is paid by the hour, everybody else by the day. */
function workIn(state: State, { projectId }: About, isThen: IsThen) {
  const work = state.signIns.filter(signIn => signIn.projectId === projectId && signIn.end && isThen(signIn.startedAt))
  const kinds = [work.filter(({ leaderPersonId }) => !leaderPersonId), work.filter(({ leaderPersonId }) => leaderPersonId)]
  const count = (own: SignIn[], byHour: boolean) => byHour
    ? Math.round(own.reduce((sum, signIn) => sum + workedMinutes(signIn), 0) / 6) / 10
    : new Set(own.map(({ startedAt }) => startedAt.slice(0, 10))).size
  return kinds.flatMap((signIns, WorkerType) => [...new Set(signIns.map(({ personId }) => personId))].map(personId => ({
    username: nameOf(state, personId),
    Phone: userOf(state, one(state.persons, personId)).phone,
    WorkerType,
    TimeCount: count(signIns.filter(signIn => signIn.personId === personId), WorkerType === 1),
  })))
}

/** What has left the store for the project. */
const materialsIn = (state: State, { projectId }: About, isThen: IsThen) => state.stockMoves
  .filter(move => move.projectId === projectId && move.amount < 0 && isThen(move.at))
  .map(({ typeId, amount, price }) => ({
    MaterialTypeName: one(state.materialTypes, typeId).name,
    OutCount: inUnits(-amount),
    Price: price / 100,
    Total: costOf(-amount, price) / 100,
  }))

function devicesIn(state: State, { projectId }: About, isThen: IsThen) {
  const costs = deviceCost.all(state)
    .filter(request => request.facts.projectId === projectId && isThen(request.facts.at) && statusOf(request) === Status.agreed)
    .map(({ facts }) => ({ ...facts, kind: state.devices.find(({ number }) => number === facts.device)?.kind }))
  const sum = (own: typeof costs) => own.reduce((total, { money }) => total + Math.round(money * 100), 0) / 100
  return [1, 0].map(kind => ({ DeviceType: kind, own: costs.filter(cost => cost.kind === kind) })).filter(({ own }) => own.length)
    .map(({ DeviceType, own }) => ({
      DeviceType,
      InCost: sum(own.filter(({ type }) => type === 1)),
      OutCost: sum(own.filter(({ type }) => type === 2)),
      OtherCost: sum(own),
    }))
}
