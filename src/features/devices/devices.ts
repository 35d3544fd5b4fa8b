import { listOf, recordOf, type Id, type Numeric } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { storedLogin } from '@/common/session'
import { openPage } from '@/kit/pages'

/** Of the user's login; a build knows its own as `app_ver`. */
export const edition = () => storedLogin()?.data.app_version

/** Whether the pages show also what devices make, and not only what they receive. */
export const hasOutput = (version: unknown = edition()) => [1, 2].includes(Number(version))

export interface Device {
  /** The number on the machine, by which everybody names it. */
  DeviceID: string
  DeviceType?: Id | null
  RegTime?: string | null
}

export const deviceKinds = [{ id: 1, name: 'Quorrin' }, { id: 0, name: 'Mervolt' }]
export const kindOf = ({ DeviceType }: Pick<Device, 'DeviceType'>) => (String(DeviceType) === '0' ? 'Mervolt' : 'Quorrin')

export const listOwnDevices = async () => listOf(await api.devicedevicelist<Device[]>())

interface Company {
  ID: Id
  Name: string
}

export const listOwners = async () => ({ rows: listOf(await api.devicecompany<Company[]>()) })

interface Owner {
  companyname?: string
  Code?: string
  username?: string
  Phone?: string
  Email?: string
  device?: Device[] | null
}

export const readOwner = async (id: Id) => recordOf(await api.devicegroupone<Owner>({ id }))

type ListedDevice = Pick<Device, 'DeviceID'> & { status?: Numeric }
type DeviceLists = Partial<Record<'online' | 'offline' | 'idle' | 'production', ListedDevice[] | null>>

/** People who lead a company see all its devices. */
const leadingRoles = [1, 7, 28]

/** With the state in which the device's own page shows them: 2 at rest, 3 producing. */
const inState = (devices?: ListedDevice[] | null, state?: number) =>
  (devices ?? []).map(({ DeviceID: id, status = '' }) => ({ id, type: state ?? status }))

/** Lists all devices that somebody in this role may see, by tabs. A search leaves those that are producing alone. */
export function deviceLister(role?: Id) {
  const leads = leadingRoles.includes(Number(role))
  const ask = leads ? api.getEquipList : api.getstaffEquipList
  let producing: ReturnType<typeof inState> = []

  return async (search: string) => {
    const query = search ? { search, ...(!leads && { app_version: 1 }) } : { app_version: edition() }
    const { online, offline, idle, production } = recordOf(await ask<DeviceLists>(query))
    if (!search) producing = inState(production, 3)
    return { 在线: inState(online), 离线: inState(offline, 2), 闲置: inState(idle, 2), 生产: producing }
  }
}

/** 0 and 1 are both on. */
export const stateColor = (state: unknown) =>
  ({ 0: 'var(--link)', 1: 'var(--success)', 3: 'var(--success)' } as Partial<Record<number, string>>)[Number(state)]

export const listCompanies = async () => listOf(await api.getCompanyInfo<Company[]>())

/** In whatever state. */
async function listSeenDevices() {
  const lists = recordOf(await api.getstaffEquipList<DeviceLists>({ app_version: edition() }))
  const devices = [lists.online, lists.offline, lists.idle, lists.production].flatMap(list => list ?? [])
  return [...new Set(devices.map(({ DeviceID }) => DeviceID))].map(deviceid => ({ deviceid }))
}

export const addDevice = addOnce('设备', {
  toSend: (device: { deviceid: string; groupid: Id; devicetype: Id }) => ({ ...device, deviceid: device.deviceid.trim() }),
  send: api.deviceaddpost<unknown>,
  list: listSeenDevices,
  isUnique: true,
  said: '添加成功',
  open: ({ deviceid: device }) => openPage('/pages/equip/list/list', { device }),
})

export interface ServedProject {
  Name?: string | null
  Code: Id
}

/** The projects that a device serves (0) or has left (1). */
export const listServed = async ({ device, tab }: { device: string; tab: number }) =>
  ({ rows: listOf(await api.getprojectone<ServedProject[]>({ deviceid: device, type: tab })) })
