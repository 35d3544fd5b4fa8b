import { addOnce } from '@/common/addOnce'
import { listOf, recordOf, settingsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { addressText, location, storedPoint, type Degrees } from '@/common/location'

export const LOCATION_FAILED = '获取定位失败，请开启定位服务后重试！'

/** A point of the map with its address; all empty where nobody has chosen one. */
export interface Point {
  address: string
  latitude: Degrees
  longitude: Degrees
}

export const noPoint: Point = { address: '', latitude: '', longitude: '' }

/** Somebody who is responsible for an office. */
export interface Leader {
  id: Id
  username: string
}

/** An office is a project of the company, where people sign in. */
export interface Office {
  id: Id
  proname: string
  code: string
  leaders: Leader[]
  point: Point
  signrange: Numeric
}

export const newOffice = (): Office => ({ id: '', proname: '', code: '', leaders: [], point: noPoint, signrange: '' })

interface StoredLeader {
  UserID: Id
  username: string
}

interface StoredOffice {
  Name?: string
  InnCode?: string | null
  groundassign?: StoredLeader[] | null
  PrjPositionXYVal?: string
  PrjPositionName?: string | null
  SignRange?: Numeric | null
}

export const listOffices = async (search: string) =>
  listOf(await api.projectofficelist<{ ID: Id; Name: string; InnCode?: string }[]>({ search }))

export const listLeaders = async () => listOf(await api.getManager<Leader[]>())

export const listProjects = async () =>
  listOf(await api.getProjects<{ prid: Id; Name: string }[]>()).map(({ prid, Name }) => ({ id: prid, name: String(Name) }))

/** Everybody once. */
const leadersOf = (stored?: StoredLeader[] | null): Leader[] => (stored ?? [])
  .filter(({ UserID }, index, all) => all.findIndex(other => String(other.UserID) === String(UserID)) === index)
  .map(({ UserID, username }) => ({ id: UserID, username }))

const pointOf = ({ PrjPositionName, PrjPositionXYVal }: StoredOffice): Point =>
  ({ address: PrjPositionName ?? '', ...storedPoint(PrjPositionXYVal) })

export async function readOffice(id: Id): Promise<Office> {
  const stored = recordOf(await api.projectoneoffice<StoredOffice>({ id }))
  return {
    id,
    proname: stored.Name ?? '',
    code: stored.InnCode ?? '',
    leaders: leadersOf(stored.groundassign),
    point: pointOf(stored),
    signrange: stored.SignRange ?? '',
  }
}

/** What a project brings along that becomes an office. Without a place of its own it gets the one where the phone is. */
export async function readProject(id: Id): Promise<Pick<Office, 'code' | 'leaders'> & { point?: Point }> {
  const [stored, { groundassign }] = await Promise.all([
    api.projectoneoffice<StoredOffice>({ id }).then(recordOf),
    api.editprojectData<{ groundassign?: StoredLeader[] }>({ id }).then(settingsOf),
  ])
  const own = pointOf(stored)
  return { code: stored.InnCode ?? '', leaders: leadersOf(groundassign), point: own.address ? own : await here() }
}

/** Nothing where the phone can't be found. */
const here = () => location({ geocode: true, isSilent: true }).then(pointAt, () => undefined)

/** A point without an address is none. */
export function pointAt({ latitude, longitude, address }: Awaited<ReturnType<typeof location>>): Point {
  const text = address ? addressText(address) : ''
  return text ? { address: text, latitude, longitude } : noPoint
}

export function saveOffice({ id, proname, code, leaders, point, signrange }: Office) {
  const { address, longitude, latitude } = point
  const office = { proname, code, userids: leaders.map(({ id }) => id), longitude, latitude, location: address, signrange }
  return id ? api.projectsaveoffice({ id, ...office }) : addOffice(office)
}

const addOffice = addOnce('签到地点', {
  toSend: (office: { proname: string; code: string }) => ({ proid: '', ...office }),
  send: api.projectaddoffice,
  // The list of offices leaves out those without a point.
  list: listProjects,
  asSent: ({ name: proname }) => ({ proname }),
  showsEnough: true,
  change: ({ id }, office) => api.projectsaveoffice({ ...office, id }),
})

/** `offered` drops whoever can no longer be chosen. */
export function toggleLeader(chosen: readonly Leader[], leader: Leader, offered?: readonly Leader[]) {
  const isSame = (one: Leader) => (other: Leader) => String(one.id) === String(other.id)
  const kept = offered ? chosen.filter(one => offered.some(isSame(one))) : chosen
  return kept.some(isSame(leader)) ? kept.filter(one => !isSame(leader)(one)) : [...kept, leader]
}
