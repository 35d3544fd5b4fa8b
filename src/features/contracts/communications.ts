import { listOf, pageOf, recordOf, type Id, type PageQuery } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { exports } from '@/common/exports'
import { getImg } from '@/common/pictures'
import { deleteOnce } from '@/common/saving'
import type { MediaItem } from '@/components/upload/mediaItem'

/** A building, part or floor of a project. */
export interface SitePlace {
  id: Id
  name: string
  sort?: number
}

type PlaceKind = 'buildings' | 'parts' | 'floors'

type SentPlaces = 'build_number' | 'place_number' | 'floor_number'

/** What an entry concerns, in the order in which it is chosen: what each of them is called by the people and by the server. */
export const placeKinds: { kind: PlaceKind; label: string; offered: string; sent: SentPlaces }[] = [
  { kind: 'buildings', label: '楼号', offered: 'building_code', sent: 'build_number' },
  { kind: 'parts', label: '部位', offered: 'unit_number', sent: 'place_number' },
  { kind: 'floors', label: '层号', offered: 'floor_code', sent: 'floor_number' },
]

/** One matter that was talked about with the client. */
export type Entry = Record<PlaceKind, SitePlace[]> & {
  /** Of a stored one. */
  id?: Id
  content: string
  photos: MediaItem[]
  /** The photos that the server has already, as it keeps them. */
  stored?: StoredPhoto[]
  /** What it concerns, as the server words it. */
  places?: Record<string, string | null | undefined>
}

export interface CommunicationForm {
  project_id: Id
  project_name: string
  /** The record's number. */
  code: string
  entries: Entry[]
}

export const beginEntry = (): Entry => ({ buildings: [], parts: [], floors: [], content: '', photos: [] })
export const beginCommunication = (): CommunicationForm => ({ project_id: '', project_name: '', code: '', entries: [beginEntry()] })

export const namesOf = (places: readonly SitePlace[]) => places.map(({ name }) => name).join('，')
export const inOrder = (places: readonly SitePlace[]) => [...places].sort((a, b) => (a.sort ?? 0) - (b.sort ?? 0))

interface CommunicationRow {
  id: Id
  name: string
  code: string
  create_date: string
}

export const listCommunications = async (page: PageQuery) =>
  pageOf(await api.v2ProjectConstructList<CommunicationRow[]>(page), page.pagesize)

interface StoredPhoto {
  xfileid: Id
  tag?: string | null
}

type StoredEntry = {
  id: Id
  content?: string | null
  xfiles?: StoredPhoto[] | null
  /** The photos once more, to look at. */
  xfile?: { thumb_url?: string; url?: string; tag?: string | null }[] | null
} & { [name in SentPlaces]?: string | null } & { [name in SentPlaces as `${name}s`]?: SitePlace[] | null }

interface StoredCommunication {
  project_id: Id
  project_name?: string
  code?: string
  assign_username?: string
  business_username?: string
  create_data?: string
  records?: StoredEntry[] | null
}

export async function readCommunication(id: Id) {
  const record = recordOf(await api.v2ProjectConstructShow<StoredCommunication>(id))
  return { ...record, project_name: record.project_name ?? '', code: record.code ?? '', entries: (record.records ?? []).map(toEntry) }
}

function toEntry({ id, content, xfiles, xfile, ...stored }: StoredEntry): Entry {
  const chosen = Object.fromEntries(placeKinds.map(({ kind, sent }) => [kind, stored[`${sent}s`] ?? []])) as Record<PlaceKind, SitePlace[]>
  const places = { 楼号: stored.build_number, 层号: stored.floor_number, 部位: stored.place_number }
  const photos = (xfile ?? []).map(({ thumb_url, url, tag }, index): MediaItem => {
    const [small = '', whole] = [thumb_url || url, url].map(address => address && getImg(address))
    return { url: small, fullUrl: whole, id: xfiles?.[index]?.xfileid, type: 'image', remark: tag ?? '' }
  })
  return { id, ...chosen, places, content: content ?? '', photos, stored: xfiles ?? [] }
}

/** The number that the next record of a project gets, and its places. */
export async function readNumbering(project_id: Id) {
  type Numbering = { code?: string } & Record<string, SitePlace[] | null>
  const answer = recordOf(await api.v2ProjectConstructBuildFloorUnitNumber<Numbering>({ project_id }))
  return {
    code: answer.code ?? '',
    ...Object.fromEntries(placeKinds.map(({ kind, offered }) => [kind, answer[offered] ?? []])) as Record<PlaceKind, SitePlace[]>,
  }
}

/** Adds a place to the project; a part names its buildings, a floor its parts too. */
export function addPlace(kind: PlaceKind, proid: Id, { buildings, parts }: Entry, number: string) {
  if (kind === 'buildings') return api.v2AppProjectAddBuildingNumber({ proid, number })
  const building_number = namesOf(buildings)
  if (kind === 'parts') return api.v2AppProjectAddUnitNumber({ proid, building_number, number })
  return api.v2AppProjectAddFloorNumber({ proid, building_number, unit_number: namesOf(parts), number })
}

const bodyOf = ({ project_id, code, entries }: CommunicationForm) => ({
  project_id,
  code,
  records: entries.map(entry => ({
    ...(entry.id && { id: entry.id }),
    ...Object.fromEntries(placeKinds.map(({ kind, sent }) => [sent, entry[kind].map(({ id, name, sort }) => ({ id, name, sort }))])),
    content: entry.content,
    xfileid: entry.photos.flatMap(({ id, url, fullUrl = url, remark = '' }) => {
      const kept = entry.stored?.find(({ xfileid }) => String(xfileid) === String(id)) ?? { url: fullUrl }
      return id ? [{ ...kept, xfileid: id, tag: remark }] : []
    }),
  })),
})

const contentsOf = (entries: readonly { content: string }[]) => JSON.stringify(entries.map(({ content }) => content.trim()))

export const addCommunication = addOnce('沟通记录', {
  toSend: (form: CommunicationForm) => ({ project_name: form.project_name, body: bodyOf(form) }),
  send: ({ body }) => api.v2ProjectConstructStore(body),
  about: ({ project_name }) => project_name,
  list: (_, page) => listCommunications(page),
  // Colleagues write there, too, and the next number may be theirs.
  counts: ({ code }, { body }) => code === body.code,
  async asSent({ id }, { body }) {
    const { project_id, entries } = await readCommunication(id)
    return { body: { ...body, project_id, records: entries.map(({ content }, index) => ({ ...body.records[index]!, content })) } }
  },
  showsEnough: true,
  said: '保存成功',
  async change({ id, code }, { body: { project_id, records } }) {
    const { entries } = await readCommunication(id)
    const answer = await api.v2ProjectConstructUpdate(id, {
      project_id, code, records: records.map((record, index) => ({ ...record, id: entries[index]?.id })),
    })
    for (const { id: entry } of entries.slice(records.length)) await deleteEntry(id, entry!)
    return answer
  },
})

/** Changes a stored record. New entries whose answer was lost may have arrived: they are changed from then on, not added once more. */
export function changesOf(id: Id) {
  let known: (Id | undefined)[] = []
  let sent: { entry: Entry; content: string }[] = []

  async function read() {
    const stored = await readCommunication(id)
    const arrived = stored.entries.filter(entry => !known.includes(entry.id))
    for (const { entry, content } of sent) {
      const place = arrived.findIndex(other => contentsOf([other]) === content)
      if (place >= 0) entry.id = arrived.splice(place, 1)[0]!.id
    }
    sent = []
    return stored
  }

  return {
    read,
    settle: async () => { if (sent.length) await busy(read()) },
    send(form: CommunicationForm) {
      known = form.entries.map(entry => entry.id)
      sent = form.entries.filter(entry => !entry.id).map(entry => ({ entry, content: contentsOf([entry]) }))
      return api.v2ProjectConstructUpdate(id, bodyOf(form))
    },
  }
}
export type CommunicationChanges = ReturnType<typeof changesOf>

export const deleteEntry = (id: Id, entry: Id) => deleteOnce(
  api.v2ProjectConstructDestroy(entry, { project_construct_id: id }),
  async () => (await readCommunication(id)).entries.some(other => String(other.id) === String(entry)),
)

export const listProjectNames = async () =>
  listOf(await api.projectgetproname<{ id: Id; proname: string }[]>({ search: '' }))

export const exportEntries = (id: Id, entries: readonly Entry[]) =>
  exports(`v2/projectConstruct/downloadExcelFile/${encodeURIComponent(id)}`, { record_id: entries.map(entry => entry.id).join() })
