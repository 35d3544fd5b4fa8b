import { download, get, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { sheetFile } from '../../sheet'
import { nameOf, type Person } from '../account/people'
import type { Project } from '../organisation/organisation'
import { fileOf, projectsInState } from '../project/projectFiles'
import { projectsInView } from '../staff/memberProjects'
import { received, sum } from './amounts'
import type { Device, DeviceJob } from './devices'

declare module '../../state' {
  interface State {
    tankReceipts: TankReceipt[]
    productionRuns: ProductionRun[]
  }
}

/** Material that came into one of a device's tanks. */
interface TankReceipt {
  id: number
  jobId: number
  tank: 1 | 2
  at: string
  operatorId: number
  /** The level before and after. */
  before: number
  after: number
}

/** What a device made in one go. */
interface ProductionRun {
  id: number
  jobId: number
  at: string
  operatorId: number
  grade: string
  total: number
  house: string
  floor: string
  method: string
}

export const deviceWork: Feature = {
  tables: ['tankReceipts', 'productionRuns'],

  seed(state, { housing, tunnel, workerOnSite, foremanOnSite, guestOnSite }) {
    const job = (number: string, { id }: Pick<Project, 'id'>) => jobOf(state, number, id)!
    const fill = ({ id: jobId }: DeviceJob, days: number, tank: TankReceipt['tank'], before: number, after: number, { id }: Person) =>
      state.add(state.tankReceipts, { jobId, tank, at: state.ago(days), operatorId: id, before, after })
    const silo = job('QR-0831', housing)
    fill(silo, 21, 1, 2.5, 22.35, foremanOnSite)
    fill(silo, 9, 1, 4.1, 24.6, workerOnSite)
    fill(silo, 0, 2, 0, 15.25, foremanOnSite)
    fill(job('QR-0912', housing), 12, 2, 1.2, 18.7, guestOnSite)
    fill(job('MV-2115', housing), 150, 1, 0, 12, foremanOnSite)
    fill(job('MV-2115', tunnel), 6, 1, 1, 14.5, foremanOnSite)

    const mixer = job('MV-2107', housing)
    fill(mixer, 14, 1, 0, 19.55, workerOnSite)
    fill(mixer, 3, 2, 0, 8.4, foremanOnSite)
    type Made = [grade: string, total: number, house: string, floor: string, method: string]
    const make = ({ id: jobId }: DeviceJob, days: number, [grade, total, house, floor, method]: Made, { id }: Person) =>
      state.add(state.productionRuns, { jobId, at: state.ago(days), operatorId: id, grade, total, house, floor, method })
    make(mixer, 13, ['C20', 6.4, '1', '2', '地面找平'], workerOnSite)
    make(mixer, 13, ['M10', 2.35, '2', '1', '砌筑'], foremanOnSite)
    make(mixer, 2, ['C20', 3.15, '1', '3', '地面找平'], workerOnSite)
    make(mixer, 0, ['M10', 4.7, '2', '3', '砌筑'], workerOnSite)
    make(job('MV-2115', housing), 148, ['M10', 11.2, '1', '1', '砌筑'], foremanOnSite)
    make(job('MV-2115', tunnel), 5, ['C20', 5.5, '1', '1', '地面找平'], foremanOnSite)
  },

  operations: [
    get('project/deviceinfolist', call => {
      const jobs = jobsIn(call, 'code').filter(({ device }) => device.number === call.params.text('machine'))
      return { ...workOf(call.state, jobs), proname: namedProject(call, 'code').name }
    }),
    get('project/infolist', describeProject),
    get('project/newinfolist', describeProject),
    get('project/mylist', call => projectsInState(call).map(project => rowOf(call.state, project))),

    get('device/rundeviceinfo', listReceipts),
    get('devicerun/yieldone', listRuns),
    get('project/getprojectone', call => (call.params.number('type') ? listRuns(call) : listReceipts(call))),
    get('devicerun/devicetime', call => {
      const day = call.params.text('time').slice(0, 10)
      return runsOf(call.state, jobsIn(call, 'proid')).filter(({ at }) => at.startsWith(day)).map(run => runRow(call.state, run))
    }),

    download('excel/exporttevicestuff', call => {
      const { deviceid, proname, devicestuff } = listReceipts(call)
      return sheetFile(`${proname}-${deviceid}收料记录`, [
        ['罐号', '日期', '操作员', '收料前', '收料后', '收料'],
        ...devicestuff.map(row => [row.Tube, row.ReceiveTime, row.username, row.DBefore, row.DAfter, row.Receive]),
      ])
    }),
    download('excel/exportdevicesrun', call => {
      const { deviceid, proname, devicerun } = listRuns(call)
      return runSheet(`${proname}-${deviceid}生产记录`, devicerun)
    }),
  ],
}

const jobOf = (state: State, number: string, projectId: number) => {
  const device = state.devices.find(device => device.number === number)
  return state.deviceJobs.find(job => job.deviceId === device?.id && job.projectId === projectId)
}

type Job = DeviceJob & { device: Device }

const codeOf = (state: State, project: Project) => fileOf(state, project).number || String(project.id)

/** Some pages know a project by its number, others by its id. */
function namedProject({ state, person, params }: MemberCall, name: string) {
  const code = params.text(name)
  const project = projectsInView(state, person).find(project => [codeOf(state, project), String(project.id)].includes(code))
  if (!project) throw new Refusal('您无权查看该项目')
  return project
}

/** What devices do in the project that a request names, for whoever may see it. */
export const jobsIn = (call: MemberCall, name: string): Job[] => jobsOf(call.state, namedProject(call, name).id)

const jobsOf = (state: State, id: number) => state.deviceJobs
  .filter(({ projectId }) => projectId === id)
  .map(job => ({ ...job, device: one(state.devices, job.deviceId) }))

export const numbersOfDevices = (state: State, { id }: Project) => jobsOf(state, id).map(({ device }) => device.number)

function namedJob(call: MemberCall) {
  const number = call.params.text('deviceid')
  const job = jobsIn(call, 'proid').find(({ device }) => device.number === number)
  if (!job) throw new Refusal('该设备不在此项目')
  return job
}

const isToday = (state: State, { at }: { at: string }) => at.startsWith(state.now().format('YYYY-MM-DD'))

const receiptsOf = (state: State, { id }: DeviceJob) => state.tankReceipts.filter(({ jobId }) => jobId === id)
export const runsOf = (state: State, jobs: DeviceJob[]) => state.productionRuns.filter(({ jobId }) => jobs.some(({ id }) => id === jobId))
const made = (runs: ProductionRun[]) => sum(runs.map(({ total }) => total))

function receivedRow(state: State, job: Job) {
  const { device, projectId, hasLeft, brought, left } = job
  const all = receiptsOf(state, job)
  const inTank = (tank: number) => all.filter(receipt => receipt.tank === tank)
  const figures = (name: string, total: string, of: (tank: number) => number) => {
    const [first, second] = [of(1), of(2)]
    return { [`${name}_one`]: first, [`${name}_two`]: second, [total]: sum([first, second]) }
  }
  return {
    ProID: projectId,
    DeviceID: device.number,
    Status: hasLeft ? 0 : 1,
    is_yield: device.power,
    enter_one: brought[0],
    enter_two: brought[1],
    ...figures('the_day', 'the_day_total', tank => received(inTank(tank).filter(receipt => isToday(state, receipt)))),
    ...figures('last', 'last_total', tank => received(inTank(tank).slice(-1))),
    ...figures('summary', 'closed_total', tank => received(inTank(tank))),
    ...figures('clout', 'clout_total', tank => left[tank - 1]!),
    ...figures('tube', 'tube_total', tank => sum([brought[tank - 1]!, received(inTank(tank)), -left[tank - 1]!])),
  }
}

function madeRow(state: State, job: Job) {
  const runs = runsOf(state, [job])
  const { number, power } = job.device
  return { deviceid: number, is_yield: power, today: made(runs.filter(run => isToday(state, run))), total: made(runs) }
}

/** Of some devices in a project. */
function workOf(state: State, jobs: Job[]) {
  const makers = jobs.filter(({ device }) => !device.kind)
  return {
    deviceproject: jobs.map(job => receivedRow(state, job)),
    closed_total: sum(jobs.map(job => received(receiptsOf(state, job)))),
    yield_total: made(runsOf(state, jobs)),
    yield_arr: makers.map(job => madeRow(state, job)),
  }
}

function describeProject(call: MemberCall) {
  const { state } = call
  const jobs = jobsIn(call, 'code')
  const gone = jobs.filter(({ hasLeft, device }) => hasLeft && !device.kind)
  const work = workOf(state, jobs)
  return {
    ...work,
    proname: namedProject(call, 'code').name,
    yield_arr: work.yield_arr.filter(({ deviceid }) => gone.every(({ device }) => device.number !== deviceid)),
    scene_arr: gone.map(job => madeRow(state, job)),
  }
}

export function rowOf(state: State, project: Project) {
  const jobs = jobsOf(state, project.id)
  return {
    ID: project.id,
    Code: codeOf(state, project),
    Name: project.name,
    InnCode: fileOf(state, project).number,
    total: made(runsOf(state, jobs)),
    is_yield: Math.max(0, ...jobs.filter(({ hasLeft }) => !hasLeft).map(({ device }) => device.power)),
  }
}

function listReceipts(call: MemberCall) {
  const { state } = call
  const job = namedJob(call)
  const receipts = receiptsOf(state, job).map(({ tank, at, operatorId, before, after }) => ({
    Tube: tank,
    ReceiveTime: at,
    username: nameOf(state, operatorId),
    DBefore: before,
    DAfter: after,
    Receive: received([{ before, after }]),
  }))
  const tanks = [1, 2].filter(tank => receipts.some(({ Tube }) => Tube === tank))
  return {
    ...describeJob(call, job),
    devicestuff: receipts,
    devicestuff_num: tanks.map(Tube => ({ Tube, Receive: sum(receipts.filter(row => row.Tube === Tube).map(({ Receive }) => Receive)) })),
  }
}

function listRuns(call: MemberCall) {
  const job = namedJob(call)
  return { ...describeJob(call, job), devicerun: runsOf(call.state, [job]).map(run => runRow(call.state, run)) }
}

const describeJob = ({ state }: MemberCall, { projectId, device }: Job) =>
  ({ proid: projectId, deviceid: device.number, proname: one(state.projects, projectId).name })

export const runRow = (state: State, { jobId, at, operatorId, grade, total, house, floor, method }: ProductionRun) => ({
  ReceiveTime: at,
  DeviceID: one(state.devices, one(state.deviceJobs, jobId).deviceId).number,
  username: nameOf(state, operatorId),
  concretename: grade,
  total,
  House: house,
  Floor: floor,
  technicstename: method,
})

export type RunRow = Partial<ReturnType<typeof runRow>>

const runColumns: [string, keyof RunRow][] = [
  ['日期', 'ReceiveTime'], ['设备ID', 'DeviceID'], ['操作员', 'username'], ['砼标号', 'concretename'], ['出货量', 'total'],
  ['楼号', 'House'], ['楼层', 'Floor'], ['做法', 'technicstename'],
]

/** With the columns that its rows have. */
export function runSheet(name: string, runs: RunRow[]) {
  const columns = runColumns.filter(([, field]) => !runs.length || runs[0]![field] !== undefined)
  return sheetFile(name, [columns.map(([label]) => label), ...runs.map(run => columns.map(([, field]) => run[field] ?? ''))])
}
