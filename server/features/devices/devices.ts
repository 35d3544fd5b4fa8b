import { get, post, Reply, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, needOperator, userOf } from '../account/people'
import type { Company } from '../organisation/organisation'
import { mustUse } from '../organisation/menu'
import { may } from '../organisation/rights'
import { fileOf } from '../project/projectFiles'
import { projectsInView } from '../staff/memberProjects'

declare module '../../state' {
  interface State {
    devices: Device[]
    deviceJobs: DeviceJob[]
  }
}

export interface Device {
  id: number
  /** As it stands on the machine: the key of every operation. */
  number: string
  companyId: number
  /** 1 receives material, 0 makes something of it. */
  kind: 0 | 1
  addedAt: string
  /** 0 off, 1 on, 2 producing. */
  power: 0 | 1 | 2
  /** Who has registered it, perhaps for another company. */
  adderId?: number
}

/** What concerns the first and the second tank. */
type Tanks = [number, number]

/** What a device does in one project. */
export interface DeviceJob {
  id: number
  deviceId: number
  projectId: number
  hasLeft: boolean
  /** In its tanks when it came, and now. */
  brought: Tanks
  left: Tanks
}

export const devices: Feature = {
  tables: ['devices', 'deviceJobs'],

  seed(state, { contractor, labour, service, housing, tunnel, school }) {
    const add = ({ id }: Company, number: string, kind: Device['kind'], power: Device['power'], days: number) =>
      state.add(state.devices, { number, companyId: id, kind, power, addedAt: state.ago(days) })
    const work = ({ id: deviceId }: Device, project: { id: number }, brought: Tanks, left: Tanks, hasLeft = false) =>
      state.add(state.deviceJobs, { deviceId, projectId: project.id, brought, left, hasLeft })

    const silo = add(contractor, 'QR-0831', 1, 1, 280)
    work(silo, housing, [2.5, 0], [8.35, 12.4])
    work(silo, school, [0, 0], [0, 0], true)
    work(add(contractor, 'QR-0912', 1, 0, 190), housing, [0, 1.2], [0, 6.75])
    const mixer = add(contractor, 'MV-2107', 0, 2, 260)
    work(mixer, housing, [0, 0], [4.6, 3.05])
    const older = add(contractor, 'MV-2115', 0, 1, 400)
    work(older, housing, [0, 0], [0, 0], true)
    work(older, tunnel, [1, 1], [9.1, 7.3])
    add(contractor, 'QR-1004', 1, 0, 35)
    add(labour, 'QR-1107', 1, 0, 12)
    for (const number of ['QR-2001', 'QR-2002']) add(service, number, 1, 0, 90)
    add(service, 'MV-3105', 0, 0, 90)
  },

  operations: [
    post('device/addpost', call => {
      const { state, person, params } = call
      mustUse(call, 'tianjiashebei')
      const number = params.text('deviceid').trim()
      if (state.devices.some(device => device.number === number)) throw new Refusal('设备编号已存在')
      state.add(state.devices, {
        number,
        companyId: one(state.companies, params.number('groupid')).id,
        kind: params.number('devicetype') ? 1 : 0,
        power: 0,
        addedAt: state.now().format(TIME),
        adderId: person.id,
      })
      return new Reply(null, { message: '添加成功' })
    }),

    get('device/concrete', listByState),
    get('device/myconcrete', listByState),
    get('device/devicelist', call => {
      mustUse(call, 'shebeiliebiao')
      return devicesOf(call.state, companyOf(call.state, call.person)).map(row)
    }),

    get('device/company', call => {
      needOperator(call)
      const owners = call.state.companies.filter(company => devicesOf(call.state, company).length)
      return owners.map(({ id, name }) => ({ ID: id, Name: name }))
    }),
    get('device/groupone', call => {
      needOperator(call)
      const { state, params } = call
      const company = one(state.companies, params.number('id'))
      const head = state.persons.find(person => person.role === 1 && companyOf(state, person) === company)
      const { name = '', phone = '' } = head ? userOf(state, head) : {}
      const devices = devicesOf(state, company).map(row)
      return { companyname: company.name, Code: company.code, username: name, Phone: phone, Email: company.email, device: devices }
    }),

    get('device/projectone', call => {
      const { state, person, params } = call
      const hasLeft = params.number('type') === 1
      const jobs = jobsOf(state, seenDevice(call)).filter(job => job.hasLeft === hasLeft)
      return projectsInView(state, person).filter(({ id }) => jobs.some(({ projectId }) => projectId === id))
        .map(project => ({ Name: project.name, Code: fileOf(state, project).number || project.id }))
    }),
  ],
}

const row = ({ number, kind, addedAt }: Device) => ({ DeviceID: number, DeviceType: kind, RegTime: addedAt })

export const devicesOf = (state: State, { id }: Pick<Company, 'id'>) => state.devices.filter(({ companyId }) => companyId === id)
const jobsOf = (state: State, { id }: Device) => state.deviceJobs.filter(({ deviceId }) => deviceId === id)

/** What serves the caller's projects or was registered by them; for whoever may see the company, all that it has. */
function devicesInView({ state, person }: MemberCall) {
  const projects = projectsInView(state, person).map(({ id }) => id)
  const own = may(state, person, 'viewCompany') ? devicesOf(state, companyOf(state, person)) : []
  return state.devices.filter(device =>
    own.includes(device) || device.adderId === person.id || jobsOf(state, device).some(({ projectId }) => projects.includes(projectId)))
}

/** The device that a request names, for whoever may see it. */
function seenDevice(call: MemberCall) {
  const device = devicesInView(call).find(({ number }) => number === call.params.text('deviceid'))
  if (!device) throw new Refusal('您无权查看该设备')
  return device
}

function listByState(call: MemberCall) {
  const { state, params } = call
  mustUse(call, 'chakanshebeishuju', 'shebeichaxun', 'tianjiashebei')
  const found = devicesInView(call).filter(({ number }) => number.toLowerCase().includes(params.text('search', '').toLowerCase()))
  const isAtWork = (device: Device) => jobsOf(state, device).some(({ hasLeft }) => !hasLeft)
  const list = (fits: (device: Device) => boolean) =>
    found.filter(fits).map(device => ({ ...row(device), status: device.power === 1 ? 1 : 0 }))
  return {
    online: list(device => isAtWork(device) && device.power > 0),
    offline: list(device => isAtWork(device) && !device.power),
    idle: list(device => !isAtWork(device)),
    production: list(device => isAtWork(device) && device.power === 2),
  }
}
