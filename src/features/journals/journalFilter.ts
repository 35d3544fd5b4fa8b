import { m } from '@/common/m'
import { storage } from '@/kit/storage'
import { journalKinds, type JournalType } from './kinds'

/** The user's own journals, those of the staff, or what the day brought. */
export type JournalScope = 'mine' | 'staff' | 'points'

/** What a list of the day's points may show in their place: all journals of one kind. */
export const pointsTabs = [
  { id: 'points', name: '今日要点' },
  ...journalKinds.map(({ type, name }) => ({ id: `type${type}`, name })),
]

/** The part that outlasts the page. */
interface StoredFilter {
  proid: string
  types: number[]
  unreadOnly: boolean
  /** One of `pointsTabs`. */
  scope?: string
}

export interface JournalFilter extends StoredFilter {
  scope: string
  start: string
  end: string
  /** Of the points; without one the latest. */
  date: string
  period: '' | 'am' | 'pm'
}

const KEY = 'stafflog_filter'
const allTypes: JournalType[] = [0, 1, 2, 3]

const dayBefore = (days: number) => m().subtract(days, 'day').format('YYYY-MM-DD')
/** The days up to today, so many and this one. */
export const lastDays = (days: number) => ({ start: dayBefore(days), end: dayBefore(0) })

/** As the user has left it, for the last month. */
export function beginFilter(scope: JournalScope): JournalFilter {
  const stored = storage.get<Partial<StoredFilter>>(KEY) ?? {}
  const types = Array.isArray(stored.types) ? allTypes.filter(type => stored.types!.map(Number).includes(type)) : []
  const tab = scope === 'points' && pointsTabs.find(({ id }) => id === stored.scope)
  return {
    scope: tab ? tab.id : 'points',
    proid: String(stored.proid ?? ''),
    types: types.length ? types : allTypes,
    unreadOnly: Boolean(stored.unreadOnly),
    ...lastDays(30),
    date: '',
    period: '',
  }
}

export const keepFilter = (page: JournalScope, { proid, types, unreadOnly, scope }: JournalFilter) =>
  storage.set(KEY, { proid, types, unreadOnly, ...(page === 'points' && { scope }) })

/** Whoever has just written a journal finds it in the list, whatever they looked for there last. */
export const dropFilter = () => storage.remove(KEY)

/** What the server is asked for: the day's points, or journals. */
export function queryOf(page: JournalScope, { scope, proid, start, end, types, unreadOnly, date, period }: JournalFilter) {
  if (page === 'points' && scope === 'points') return { proid, date, period }
  const isKind = page === 'points'
  const isOwn = page === 'mine'
  const chosen = isKind ? [scope.replace('type', '')] : types.length ? types : allTypes
  return {
    mine: isOwn ? 1 : 0,
    staff: isOwn ? 0 : 1,
    proid,
    start,
    end,
    types: (chosen.length === allTypes.length ? allTypes : chosen).join(),
    is_read: unreadOnly ? '0' : '',
    ...(isKind && { org_all: 1 }),
  }
}
