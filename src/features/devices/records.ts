import { listOf, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { downloadUrl, exportExcel } from '@/common/exports'
import type { Answer } from '@/common/request'
import type { TableColumn } from '@/components/list/tableLines'
import type { DeviceInProject } from './work'

/** The day of a moment, as it is written there. */
const dayOf = (time?: string) => /\d{4}-\d{1,2}-\d{1,2}/.exec(time ?? '')?.[0] ?? time

/** What a device has made in one go. */
export interface Run {
  ReceiveTime?: string
  DeviceID?: string
  username?: string
  concretename?: string
  total?: Numeric
  House?: Numeric
  Floor?: Numeric
  technicstename?: string
}

const runColumnsFrom = (...first: TableColumn<Run>[]): TableColumn<Run>[] => [
  ...first,
  { label: '操作员', of: 'username' },
  { label: '砼标号', of: 'concretename' },
  { label: '出货量', of: 'total' },
  { label: '楼号', of: ({ House }) => `${House ?? ''}#` },
  { label: '楼层', of: ({ Floor }) => `${Floor ?? ''}层` },
  { label: '做法', of: 'technicstename', isLong: true },
]

const day: TableColumn<Run> = { label: '日期', of: ({ ReceiveTime }) => dayOf(ReceiveTime) }
export const runColumns = runColumnsFrom(day)
export const dayColumns = runColumnsFrom({ label: '时间', of: 'ReceiveTime' })
/** Of all devices in a project. */
export const projectColumns = runColumnsFrom(day, { label: '设备ID', of: 'DeviceID' })

/** Material that came into one of a device's tanks. */
interface Receipt {
  Tube: Numeric
  ReceiveTime?: string
  username?: string
  DBefore?: Numeric
  DAfter?: Numeric
  Receive?: Numeric
}

export const receiptColumns: TableColumn<Receipt>[] = [
  { label: '日期', of: ({ ReceiveTime }) => dayOf(ReceiveTime) },
  { label: '操作员', of: 'username' },
  { label: '收料前', of: 'DBefore' },
  { label: '收料后', of: 'DAfter' },
  { label: '收料', of: 'Receive' },
]

/** Where nothing is recorded, the server answers with an empty list or text. */
export const recordedIn = <T extends object>(answer: Answer<T | never[] | ''>): Partial<T> =>
  (Array.isArray(answer.data) || answer.data === '' ? {} : recordOf(answer as Answer<T>))

interface Receipts extends Partial<DeviceInProject> {
  devicestuff_num?: { Tube: Numeric; Receive?: Numeric }[] | null
  devicestuff?: Receipt[] | null
}

/** What came into the tanks; `tanks` are those that can be chosen. */
export async function readReceipts(device: DeviceInProject) {
  const ask = device.type === undefined ? api.getreceiveDetail : api.projectgetprojectone
  const { devicestuff_num, devicestuff, ...named } = recordedIn(await ask<Receipts>(device))
  const totals = (devicestuff_num ?? []).map(({ Tube, Receive }) => ({ tank: Number(Tube), total: Receive ?? '' }))
  return {
    device: { ...device, ...named },
    tanks: totals.length > 2 ? [] : totals.filter(({ tank }) => tank === 1 || tank === 2),
    receiptsIn: (tank: number) => (devicestuff ?? []).filter(({ Tube }) => Number(Tube) === tank),
  }
}

export async function readRuns(device: DeviceInProject) {
  const ask = device.type === undefined ? api.getyieldone : api.projectgetprojectone
  const { devicerun, ...named } = recordedIn(await ask<Partial<DeviceInProject> & { devicerun?: Run[] | null }>(device))
  return { device: { ...device, ...named, proid: device.proid }, runs: devicerun ?? [] }
}

export const listDay = async (proid: Id, time: string) => listOf(await api.getdevicetime<Run[]>({ proid, time }))

const exportWith = (address: () => string) => ({ proid, deviceid, proname }: DeviceInProject) =>
  exportExcel(downloadUrl(address(), { proid, deviceid, proname }))

export const exportReceipts = exportWith(api.exporttevicestuff)
export const exportRuns = exportWith(api.exportdevicesrun)
