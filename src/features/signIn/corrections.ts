import { addOnce } from '@/common/addOnce'
import { recordOf, rowsOf, type Id, type Numeric, type PageQuery } from '@/common/answers'
import { api } from '@/common/api'
import { minuteText } from '@/common/format'
import { m } from '@/common/m'
import { ownPost, storedUser } from '@/features/account/userRecord'
import { isStanding, ofFlow, type OwnRequestRow } from '@/features/approvalFlow/ownRequest'
import type { ChosenFlow } from '@/features/approvalFlow/tryFlow'
import { placeKey, type SignInPlace } from './places'

/** 0 the whole day, 1 only the end of it. */
export type CorrectionType = 0 | 1

/** A request to have a day noted as it was worked. The server writes some names in two ways. */
export interface SignInCorrection extends OwnRequestRow {
  id?: Id
  Status?: Numeric
  AddTime?: string
  proname?: string
  Type?: Numeric
  type?: Numeric
  StartTime?: string
  starttime?: string
  EndTime?: string
  endtime?: string
  Content?: string
  content?: string
  workcontent?: { name: string }[]
  manager_content?: string
  username?: string
  selectKey?: string
  ProjectID?: Id
  proid?: Id
  company_id?: Id
  mainids?: string | number[]
  mainid?: string | number[]
}

interface CorrectionForm {
  id: Id
  proid: string
  type: CorrectionType
  starttime: string
  endtime: string
  content: string
}

/** A request is called by its day. */
export const titleOf = (time?: string) => `${time?.slice(0, 10) ?? ''} 补卡`

export const typeOf = ({ Type, type }: SignInCorrection): CorrectionType => (Number(Type ?? type) === 1 ? 1 : 0)

/** The lists call by other names what all requests have. */
export const settled = <Request extends SignInCorrection>(request: Request) =>
  ({ ...request, ID: request.id ?? request.ID, status: request.Status ?? request.status })

export async function listCorrections(query: { search: string } & PageQuery) {
  const { rows, count } = rowsOf(await api.signedmendMyList<SignInCorrection[]>(query))
  return { count, rows: rows.map(settled) }
}

export const readCorrection = async (id?: Id) => recordOf(await api.patchDetail<SignInCorrection>({ id }))

const DAY = 'YYYY-MM-DD'
const MINUTE = `${DAY} HH:mm`

/** From when to when people work who have no times of their own. */
const USUAL = { start: '08:30', end: '17:30' }

function workTimes() {
  const { starttime, endtime } = (storedUser()?.attendance ?? {}) as { starttime?: string; endtime?: string }
  return starttime ? { start: starttime.slice(0, 5), end: endtime?.slice(0, 5) || USUAL.end } : USUAL
}

/** When work ends that begins at `start`: on the same day, or the morning after a night shift. */
function endAfter(start: string, time: string) {
  const end = `${start.slice(0, 10)} ${time}`
  return end > start ? end : `${m(start).add(1, 'day').format(DAY)} ${time}`
}

/** A day as it usually is. */
function usualTimes(type: CorrectionType, day: string) {
  const { start, end } = workTimes()
  const starttime = `${day} ${start}`
  return { starttime: type === 0 ? starttime : '', endtime: endAfter(starttime, end) }
}

/** Today, or yesterday while the next shift has yet to begin. */
const lastWorkday = () => m().subtract(m().format('HH:mm') < workTimes().start ? 1 : 0, 'day').format(DAY)

/** A new request: about the last shift, or about the end of a day that a message names. */
export function newCorrection(day?: string): CorrectionForm {
  const type = day ? 1 : 0
  return { id: '', proid: '', type, content: '', ...usualTimes(type, day || lastWorkday()) }
}

/** Nobody can have forgotten a sign-out that is still to come. */
export const isAhead = ({ type, endtime }: Pick<CorrectionForm, 'type' | 'endtime'>) => type === 1 && endtime > m().format(MINUTE)

/** The usual times of the day that the form is about, for another type; of the last day before one that isn't over. */
export function timesFor(type: CorrectionType, { starttime, endtime }: CorrectionForm) {
  const { start, end } = workTimes()
  const day = starttime.slice(0, 10) || m(endtime || undefined).subtract(end > start ? 0 : 1, 'day').format(DAY)
  const times = usualTimes(type, day)
  return isAhead({ type, ...times }) ? usualTimes(type, m(day).subtract(1, 'day').format(DAY)) : times
}

/** Who chooses another day for the start means that day, not all until the end that stands there. */
export const endFor = (start: string, end: string) => (m(end).diff(start, 'hour') >= 24 ? endAfter(start, end.slice(11)) : end)

export function formOf(record: SignInCorrection): CorrectionForm {
  const { ID, id, ProjectID, proid, company_id, selectKey, Content, content } = record
  const type = typeOf(record)
  const placeId = ProjectID || proid || company_id
  const kind = ProjectID || proid ? 'project' : 'company'
  return {
    id: id ?? ID ?? '',
    proid: selectKey || (placeId ? placeKey(kind, placeId) : ''),
    type,
    starttime: type === 0 ? minuteText(record.StartTime ?? record.starttime, '') : '',
    endtime: minuteText(record.EndTime ?? record.endtime, ''),
    content: Content ?? content ?? '',
  }
}

export function worksOf({ mainids, mainid }: SignInCorrection) {
  const ids = mainids || mainid || []
  return (Array.isArray(ids) ? ids : String(ids).split(',').filter(Boolean)).map(Number)
}

/** The place that a request names. Its key may be told otherwise, but a company isn't the project with the same number. */
export const placeFor = (places: readonly SignInPlace[], key: string, proname?: string) =>
  places.find(({ selectKey }) => selectKey === key) ??
  places.find(({ id, name }) => String(id) === key.split('_')[1] && name === proname)

function toSend({ id, type, starttime, endtime, content }: CorrectionForm, place: SignInPlace, mainid: number[], flow: ChosenFlow) {
  const { identities_id, division_id, person_id } = ownPost()
  return {
    ...(id && { id }),
    category: place.type === 'company' ? 1 : 2,
    identities_id,
    division_id,
    person_id,
    type,
    starttime,
    endtime,
    content,
    mainid,
    ...flow,
    ...(place.type === 'project' && { proid: place.id }),
  }
}

export const askForCorrection = addOnce('补卡申请', {
  toSend,
  send: api.signedmendAdd,
  list: async (_, page) => ofFlow(await listCorrections({ search: '', ...page })),
  counts: isStanding,
  // A day that only ended wrongly has a start as well.
  asSent(row) {
    const { type, starttime, endtime } = formOf(row)
    return { type, starttime, endtime }
  },
  showsEnough: true,
  change: ({ ID: id }, correction) => api.signedmendAdd({ ...correction, id }),
})
export const changeCorrection = (...correction: Parameters<typeof toSend>) => api.signedmendAdd(toSend(...correction))
