import { listOf, recordOf, settingsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { m } from '@/common/m'
import { readRecord } from '@/kit/address'

/** Somebody whose sign-ins of a month wait. */
export interface WaitingMember {
  UserID: Id
  username: string
}

interface Department {
  ID: Id
  Name: string
  user_data?: WaitingMember[] | null
}

/** Without a department where the members stand in one list. */
interface WaitingGroup {
  id?: Id
  name?: string
  members: WaitingMember[]
}

/** `year` as "2026", `month` as "05". */
export interface Month {
  year: string
  month: string
}

const numbersOf = ({ year, month }: Month) => ({ year: Number(year), month: Number(month) })

export async function listWaiting(month: Month, search: string): Promise<WaitingGroup[]> {
  interface Answer { is_office?: Numeric; user_data?: Department[] | WaitingMember[] | null }
  const { is_office, user_data } = recordOf(await api.signInArvList<Answer>({ ...numbersOf(month), type: 1, search, departmentid: '' }))
  if (!user_data?.length) return []
  return Number(is_office) === 1
    ? (user_data as Department[]).map(({ ID: id, Name: name, user_data: members }) => ({ id, name, members: members ?? [] }))
    : [{ members: user_data as WaitingMember[] }]
}

export const agreeToMonth = (month: Month, userid: readonly Id[]) => api.signInArvAllAgree({ ...numbersOf(month), userid })

/** A sign-in of a member's month. */
export interface SignInRecord {
  ID: Id
  str?: string
  SigedTime?: string | null
  EndTime?: string | null
  start_abnormal?: Numeric
  /** In seconds. */
  start_time?: Numeric
  end_abnormal?: Numeric
  end_time?: Numeric
  /** JSON texts. */
  Position?: string
  EndPosition?: string
  position?: Partial<Record<'am_position' | 'pm_position', { anomaly_reason?: string; signed_address?: string }>>
  proname?: string
  /** 0 waits, 1 was agreed to, 2 was rejected. */
  is_check?: Numeric
}

export interface SignInDay {
  id: string
  date: string
  signed: SignInRecord[]
  isWaiting: boolean
}

export const isWaiting = ({ is_check }: SignInRecord) => Number(is_check) === 0

/** Newest first, without the days on which nobody was expected. */
export async function listDays(member: Partial<Month> & { userid?: Id; username?: string }): Promise<SignInDay[]> {
  const days = listOf(await api.signInArvOneList<{ 0: string; signed?: SignInRecord[] | null }[]>({ ...member, is_approval: 1 }))
  return days.reverse().flatMap(({ 0: date, signed }) => (signed ? { id: date, date, signed, isWaiting: signed.some(isWaiting) } : []))
}

/** When somebody came and went. */
export const dayFacts = ({ signed }: SignInDay) => ({
  签到签退: signed.map(({ SigedTime, EndTime }) => `${SigedTime?.slice(11, 16) ?? ''}-${EndTime?.slice(11, 16) ?? ''}`).join('，'),
})

export const USUAL_END = '18:00:00'

/** When the member's working day ends: a night shift not today. */
export async function readEndTime(userid?: Id) {
  const { attendance } = settingsOf(await api.signedtimedata<{ attendance?: { addtime?: string; endtime?: string } | null }>(
    { userid }, { isSilent: true }))
  const { addtime, endtime } = attendance ?? {}
  if (!addtime || !endtime) return USUAL_END
  return endtime > addtime ? endtime : '24:00:00'
}

/** Today can be agreed to only after its end. */
export const canAgree = (days: readonly SignInDay[], endTime = USUAL_END, now = m()) =>
  !days.some(({ date }) => date === now.format('YYYY-MM-DD')) || now.format('HH:mm:ss') > endTime

export const agreeToDays = (days: readonly SignInDay[], content: string) =>
  api.signInArvOneAgree({ ids: days.flatMap(({ signed }) => signed.filter(isWaiting).map(({ ID }) => ID)), content })

export const rejectDay = (userid: Id | undefined, { date }: SignInDay, content: string) =>
  api.signInArvOneReject({ userid, starttime: date, content })

/** 1 the sign-in, 2 the sign-out. */
export type TimeKind = 1 | 2

/** On the day of the sign-in; nobody signs out before that, so an earlier time is the next morning's. */
export function correctedTime({ SigedTime, EndTime }: SignInRecord, kind: TimeKind, time: string) {
  const isNextDay = kind === 2 && time < (SigedTime ?? '').slice(11, 16)
  return `${m(SigedTime || EndTime).add(isNextDay ? 1 : 0, 'day').format('YYYY-MM-DD')} ${time}`
}

export const correctTime = (record: SignInRecord, kind: TimeKind, time: string, remarktime: string) =>
  api.signedsavetimesigned({ id: record.ID, [kind === 1 ? 'sigedtime' : 'endtime']: correctedTime(record, kind, time), remarktime })

/** On the sheet of a day; another one stands beside it. */
export const timeText = (time: string | null | undefined, day: string) =>
  (time ? m(time).format(time.startsWith(day) ? 'HH:mm' : 'MM-DD HH:mm') : '')

/** 3725 seconds are "01:02:05". */
const lengthText = (seconds: number) =>
  [seconds / 3600, seconds % 3600 / 60, seconds % 60].map(part => String(Math.floor(part)).padStart(2, '0')).join(':')

/** What is out of the ordinary, and how long it was. */
export const anomalyText = (isAbnormal?: Numeric, seconds?: Numeric) =>
  (Number(isAbnormal) && Number(seconds) ? `/${lengthText(Number(seconds))}` : '')

export function pointOf(text?: string) {
  const { Latitude, Longitude } = readRecord<{ Latitude?: Numeric; Longitude?: Numeric } | null>(text) ?? {}
  return Number(Latitude) && Number(Longitude) ? { latitude: Number(Latitude), longitude: Number(Longitude) } : undefined
}
