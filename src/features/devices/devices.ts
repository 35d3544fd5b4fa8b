import { listOf, recordOf } from '@/common/answers'
import { api } from '@/common/api'
import { addOnce } from '@/common/saving'
import { storedLogin } from '@/common/session'

export type Id = number | string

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

export const addedOn = ({ RegTime }: Pick<Device, 'RegTime'>) => RegTime?.slice(0, 10).replace(/-/g, '.') || '-'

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

/** An answer holds all devices at once. */
type DeviceLists = Record<'online' | 'offline' | 'idle' | 'production', { DeviceID: string; status?: Id }[]>

/** Those who lead a company see all that it has. */
const leadingRoles = [1, 7, 28]

/** Lists the devices that somebody in this role may see. A search leaves those that are producing alone. */
export function deviceLister(role?: Id) {
  const leads = leadingRoles.includes(Number(role))
  const ask = leads ? api.getEquipList : api.getstaffEquipList
  let production: DeviceLists['production'] = []

  return async (search: string): Promise<DeviceLists> => {
    const query = search ? { search, ...(!leads && { app_version: 1 }) } : { app_version: edition() }
    const answer = recordOf(await ask<Partial<DeviceLists>>(query))
    if (!search) production = answer.production ?? []
    return { online: answer.online ?? [], offline: answer.offline ?? [], idle: answer.idle ?? [], production }
  }
}

/** As the list of devices hands it on: 1 on, 3 producing; 0 where it is on, but doing nothing. */
export const stateColor = (state: unknown) =>
  ({ 0: 'var(--link)', 1: 'var(--success)', 3: 'var(--success)' } as Partial<Record<number, string>>)[Number(state)]

export const listCompanies = async () => listOf(await api.getCompanyInfo<Company[]>())

export const addDevice = addOnce((device: { deviceid: string; groupid: Id; devicetype: Id }) => api.deviceaddpost(device))

export interface ServedProject {
  Name?: string | null
  Code: Id
}

/** The projects that a device serves (0) or has left (1). */
export const listServed = async ({ device, tab }: { device: string; tab: number }) =>
  ({ rows: listOf(await api.getprojectone<ServedProject[]>({ deviceid: device, type: tab })) })
