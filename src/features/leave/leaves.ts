import { addOnce } from '@/common/addOnce'
import { givenNumber, isGiven, listOf, recordOf, settingsOf, type Id, type Numeric, type PageQuery } from '@/common/answers'
import { api } from '@/common/api'
import type { Answer } from '@/common/request'
import { ownPlace } from '@/features/account/userRecord'
import { namesOf, type OwnRequestRow } from '@/features/approvalFlow/ownRequest'
import type { ChosenFlow } from '@/features/approvalFlow/tryFlow'
import type { TrailStep } from '@/features/approvalFlow/tryTrail'
import { openPage } from '@/kit/pages'
import { storage } from '@/kit/storage'
import type { LeaveRow } from './leaveForm'
import type { Leave } from './leaveKind'

export interface LeaveType {
  ID: Id
  Name: string
  /** What is left of it, as the server writes it. */
  vacation_num?: string | number | null
  /** 0: nothing is left. Absent where nobody counts. */
  vacation_signal?: Numeric | null
  skill_str?: string
}

export const knownLeaveTypes = () => storage.get<LeaveType[]>('leaveType')

export async function listLeaveTypes() {
  const { identities_id, project_id } = ownPlace()
  const types = listOf(await api.getdayofftypelist<LeaveType[]>({ identities_id, project_id }))
  storage.set('leaveType', types)
  return types
}

export const isUsedUp = ({ vacation_signal }: LeaveType) => givenNumber(vacation_signal) === 0
export function balanceText(type: LeaveType) {
  const { vacation_num, vacation_signal } = type
  if (!isGiven(vacation_num)) return ''
  return Number(vacation_signal) ? `剩余${vacation_num}` : String(vacation_num)
}

/** A page of what the user has asked for. */
export interface History<Row> {
  list?: Row[] | null
  page?: { totalCount?: number } | null
}

export function historyOf<Row>(answer: Answer<History<Row> | null>) {
  const { list, page } = settingsOf(answer)
  return { rows: list ?? [], count: page?.totalCount ?? 0 }
}

export const listLeaves = async (query: { name: string } & PageQuery) =>
  historyOf(await api.dayoffHistory<History<LeaveRow>>({ ...query, ...ownPlace() }))

export const readLeave = async (row: OwnRequestRow) => recordOf(await api.orgTryRecordApproval<LeaveRow>(namesOf(row)))

/** Hands back what is left of a leave from a time on. */
export const sendCancellation = addOnce('销假申请', {
  toSend: (dayoff_id: Id, StartDate: string, EndDate: string, minute_num: number, flow: ChosenFlow) =>
    ({ dayoff_id, StartDate, EndDate, minute_num, ...flow }),
  send: api.dayoffLeavesAdd,
  // Their `approval` says what has become of them, not whom the sender has named.
  list: async ({ dayoff_id }) => (await listCancellations(dayoff_id)).map(({ range_time }) => ({ range_time })),
  showsEnough: true,
  open: (_, { dayoff_id: id }) => openPage('/pages/user/leave/leaveCirculationv2', { id }),
})

interface CancellationRecord {
  range_time: string
  approval?: TrailStep[]
}
export const listCancellations = async (id?: Id) => listOf(await api.dayoffLeavesHistory<CancellationRecord[]>({ dayoff_id: id }))

/** An older one, for whoever has asked for it. */
export const readOlderLeave = async (id: Id, type?: Numeric) => recordOf(await api.dayoffShow<Leave>({ id, ...(type && { type }) }))
/** An older leave, once it may have changed. */
export const readOlderLeaveAgain = async (id: Id) => recordOf(await api.v2dayoffshow<Leave>(id))
