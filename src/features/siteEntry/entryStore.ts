import type { Id } from '@/common/answers'
import { storage } from '@/kit/storage'
import type { EntryForm, EntryRecord, LabourEntryOrder } from './entryForm'
import type { RcdjPayload, ScanParams } from './siteCode'

/** What the form hands on to be confirmed, signed and sent. */
export interface Submission {
  submit: LabourEntryOrder
  display: { idFront: string; idBack: string; bankCard: string; leaderPosition: string; gender: string; workType: string }
  scanParams: ScanParams
}

/** The last registration that the server has taken from this phone; whoever holds the phone next learns no more of it. */
export interface CreatedEntry {
  name?: string
  id?: Id
  entry_id?: Id
  company_id?: Id
  next_step?: string
  /** `2025-03-12 07:42:00` */
  createTime?: string
  /** In milliseconds. */
  timestamp?: number
  /** In seconds. */
  ctime?: number
}

/** A form that hasn't been sent: a phone short of memory closes the app while its camera is open. */
interface EntryDraft {
  form: EntryForm
  /** The registration that it changes. */
  edited?: EntryRecord
  savedAt: number
}

interface Kept {
  scan: RcdjPayload
  submit: Submission
  edit: { detail: EntryRecord }
  create: CreatedEntry
  draft: EntryDraft
}

const keyOf = (name: keyof Kept) => `sanCodeReg_${name}`

/** What carries a registration from page to page, with or without a login. */
export const entryStore = {
  get: <Name extends keyof Kept>(name: Name) => storage.get<Kept[Name]>(keyOf(name)) || undefined,
  set: <Name extends keyof Kept>(name: Name, value: Kept[Name]) => storage.set(keyOf(name), value),
  take<Name extends keyof Kept>(name: Name) {
    const value = entryStore.get(name)
    storage.remove(keyOf(name))
    return value
  },
}

const DAY_MS = 86_400_000

export const isFromToday = (madeAt: number) => Date.now() - madeAt < DAY_MS

function madeAt({ timestamp, createTime, ctime }: CreatedEntry) {
  if (Number(timestamp) > 0) return Number(timestamp)
  // Older web views read no date with hyphens and a blank.
  const written = Date.parse((createTime ?? '').replace(/-/g, '/'))
  return written || (Number(ctime) || 0) * 1000
}

/** Whoever scans again within a day sees the registration that was sent. */
export function isLastRecordValid(record?: CreatedEntry): record is CreatedEntry {
  return record !== undefined && entryIdOf(record) > 0 && isFromToday(madeAt(record))
}

export const entryIdOf = ({ entry_id, id }: CreatedEntry) => Number(entry_id || id) || 0

/** The page that sent a worker to the exam must not do so again. */
export function endEntryExam(entryId: number) {
  const entry = entryStore.get('create')
  if (entry && entryIdOf(entry) === entryId) entryStore.set('create', { ...entry, next_step: 'approve' })
}

/** Ids for another page; those that nobody knows are left out. */
export function knownIds<Name extends string>(ids: Record<Name, Id | undefined>) {
  const known = Object.entries(ids).map(([name, id]) => [name, Number(id)] as const).filter(([, id]) => id > 0)
  return Object.fromEntries(known) as { [name in Name]?: number }
}
