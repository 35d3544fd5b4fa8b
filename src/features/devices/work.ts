import { recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { toNumber } from '@/common/format'
import type { CellText } from '@/components/list/tableLines'
import { edition } from './devices'

/** Names the records of a device in a project. */
export interface DeviceInProject {
  proid: Id
  deviceid: string
  proname: string
  /** In the projects that the user takes part in: 0 what it received, 1 what it made. */
  type?: 0 | 1
}

type Amounts = 'enter' | 'the_day' | 'last' | 'summary' | 'clout' | 'tube'
type Totals = 'the_day_total' | 'last_total' | 'closed_total' | 'clout_total' | 'tube_total'

/** What a device has received for a project, by its two tanks. */
type Receiver = { [name in `${Amounts}_${'one' | 'two'}` | Totals]?: Numeric | null } & {
  ProID: Id
  DeviceID: string
  /** 1 while it is on site. */
  Status?: Numeric
  is_yield?: Numeric
}

/** What a device has made for a project. */
interface Maker {
  deviceid: string
  today?: Numeric | null
  total?: Numeric | null
  is_yield?: Numeric
}

interface WorkAnswer {
  proname?: string
  /** All that was received, and made. */
  closed_total?: Numeric | null
  yield_total?: Numeric | null
  deviceproject?: Receiver[] | null
  /** On site, and those that have left. */
  yield_arr?: Maker[] | null
  scene_arr?: Maker[] | null
}

type Rounding = (figure: unknown) => number

/** Downwards to two decimals, as people write the number: 2.3 stays 2.3, though its binary form lies below. */
export const floored: Rounding = figure => Math.floor(Number((toNumber(figure) * 100).toPrecision(12))) / 100
export const rounded: Rounding = figure => Number(toNumber(figure).toFixed(2))

const tankRows: [label: string, amounts: Amounts, total?: Totals][] = [
  ['进场材料', 'enter'],
  ['当日收料', 'the_day', 'the_day_total'],
  ['末次收料', 'last', 'last_total'],
  ['收料合计', 'summary', 'closed_total'],
  ['罐内余料', 'clout', 'clout_total'],
  ['项目用料', 'tube', 'tube_total'],
]

const tankTable = (device: Receiver, round: Rounding, without?: string): CellText[][] => [
  ['', '罐1', '罐2', '合计'],
  ...tankRows.filter(([label]) => label !== without).map(([label, name, total]) => {
    const [first, second] = [device[`${name}_one`], device[`${name}_two`]]
    return [label, round(first), round(second), round(total ? device[total] : toNumber(first) + toNumber(second))]
  }),
]

const outputTable = ({ today, total }: Maker, round: Rounding): CellText[][] => [['当日产量', round(today)], ['总产量', round(total)]]

interface DeviceCard {
  title: string
  state?: { text: string; color: string }
  figures?: CellText[][]
  records: DeviceInProject
}

export interface DeviceGroup {
  title: string
  isOver: boolean
  cards: DeviceCard[]
}

/** What devices do in a project. */
export interface DeviceWork {
  proname?: string
  received: DeviceGroup[]
  made: DeviceGroup[]
  totals: { received?: Numeric | null; made?: Numeric | null }
}

const colors = ['var(--text-soft)', 'var(--success)', 'var(--link)']

/** What the states off, on and producing are called differs. */
function stateOf({ is_yield }: { is_yield?: Numeric }, names: [off: string, on: string, producing: string]) {
  const state = [1, 2].includes(Number(is_yield)) ? Number(is_yield) : 0
  return { text: names[state]!, color: colors[names[state] === '离线' ? 0 : state]! }
}

interface SiteView {
  project: { id: Id; name: string }
  /** Without it no figures are shown. */
  round?: Rounding
  /** Whoever produces counts as offline where only receipts matter. */
  receivesOnly?: boolean
}

/** The devices of a project: those on site, and those that have left. */
export function workOnSite(answer: WorkAnswer, { project, round, receivesOnly }: SiteView): DeviceWork {
  const { proname = project.name, deviceproject, yield_arr, scene_arr, closed_total, yield_total } = answer
  const groups = <Row>(here: Row[], gone: Row[], show: (row: Row, isOver: boolean) => DeviceCard): DeviceGroup[] => [
    { title: '在场设备', isOver: false, cards: here.map(row => show(row, false)) },
    { title: '离场设备', isOver: true, cards: gone.map(row => show(row, true)) },
  ]
  const isHere = ({ Status }: Receiver) => Number(Status) === 1
  const receivers = deviceproject ?? []
  return {
    proname,
    totals: { received: closed_total, made: yield_total },
    received: groups(receivers.filter(isHere), receivers.filter(row => !isHere(row)), (row, isOver) => ({
      title: row.DeviceID,
      state: isOver ? undefined : stateOf(row, ['离线', '在线', receivesOnly ? '离线' : '在线']),
      figures: round && tankTable(row, round),
      records: { proid: row.ProID, deviceid: row.DeviceID, proname },
    })),
    made: groups(yield_arr ?? [], scene_arr ?? [], (row, isOver) => ({
      title: row.deviceid,
      state: isOver ? undefined : stateOf(row, ['离线', '在线', '生产']),
      figures: round && outputTable(row, round),
      records: { proid: project.id, deviceid: row.deviceid, proname },
    })),
  }
}

/** What opens the work of one device in a project: `type` is 1 once it has left. */
export interface DeviceWorkQuery {
  proId: Id
  devId: string
  proName: string
  type: Numeric
}

/** One device in one project; what it has left bears its number where its output is shown too. */
export function workOfDevice(answer: WorkAnswer, { proId, proName, type }: DeviceWorkQuery, isNamed: boolean): DeviceWork {
  const { proname = proName, deviceproject, yield_arr, closed_total, yield_total } = answer
  const isOver = Number(type) !== 0
  const group = (cards: DeviceCard[]): DeviceGroup[] => [{ title: isOver ? '离场项目' : '在施项目', isOver, cards }]
  const titleOf = (number: string) => (isOver && isNamed ? number : proname)
  return {
    totals: { received: closed_total, made: yield_total },
    received: group((deviceproject ?? []).map(row => ({
      title: titleOf(row.DeviceID),
      figures: tankTable(row, floored, '末次收料'),
      records: { proid: row.ProID, deviceid: row.DeviceID, proname },
    }))),
    made: group((yield_arr ?? []).map(row => ({
      title: titleOf(row.deviceid),
      figures: outputTable(row, floored),
      records: { proid: proId, deviceid: row.deviceid, proname },
    }))),
  }
}

export async function readDeviceWork(query: DeviceWorkQuery, withOutput: boolean) {
  const { proId: code, devId: machine, proName: proname, type } = query
  const more = withOutput ? { app_version: 1, type } : { app_version: 0 }
  return workOfDevice(recordOf(await api.getEquipDetail<WorkAnswer>({ code, machine, proname, ...more })), query, withOutput)
}

type Project = SiteView['project']

export const readReceivers = async (project: Project) => workOnSite(
  recordOf(await api.getprojectDetail<WorkAnswer>({ code: project.id, proname: project.name, app_version: 2 })),
  { project, round: floored, receivesOnly: true },
)

export const readSite = async (project: Project) => workOnSite(
  recordOf(await api.getprojectDetail<WorkAnswer>({ code: project.id, proname: project.name, app_version: 1 })),
  { project, round: rounded },
)

export const readJoinedSite = async (project: Project) => workOnSite(
  recordOf(await api.getprojectnewDetail<WorkAnswer>({ code: project.id, proname: project.name, app_version: edition() })),
  { project },
)
