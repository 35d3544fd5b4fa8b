import { addOnce } from '@/common/addOnce'
import { isSet, settingsOf } from '@/common/answers'
import { api } from '@/common/api'
import { today } from '@/common/format'
import { locate } from '@/common/locate'
import { m } from '@/common/m'
import { correctChanged, correctionOf } from './correction'
import { correct, readSheet, type SignSegment } from './segments'
import { listOpen, type OpenSignIn } from './teamCode'
import { shortTime } from './workTime'

const FULL = 'YYYY-MM-DD HH:mm:00'
const SAVED = '已保存'
export const now = () => m().format(FULL)

/** Somebody whose work ends, with the proposed time. */
export interface EndRow {
  signed_id: number
  worker_user_id: number
  name?: string
  position?: string
  siged_time: string
  end_time: string
}

/** Hours are counted without the seconds, as the sheets do that show no more than the minutes. */
export const rowOf = ({ signed_id, worker_user_id, name, position, siged_time }: OpenSignIn, end_time: string): EndRow => ({
  signed_id: Number(signed_id),
  worker_user_id: Number(worker_user_id) || 0,
  name,
  position,
  siged_time: siged_time?.slice(0, 16) ?? '',
  end_time,
})

/** Full times of one stretch of work. */
export interface FixSegment {
  signed_id: number
  siged_time: string
  /** Empty for a stretch without an end. */
  end_time: string
}
export type SegmentOverride = Omit<FixSegment, 'signed_id'>
export type Overrides = Record<number, SegmentOverride>
export const overridesOf = (segments: readonly FixSegment[]): Overrides =>
  Object.fromEntries(segments.map(({ signed_id, ...times }) => [signed_id, times]))

/** The stretches of the day as they stand, or as they have been mended already. */
export function fixSegments(rows: readonly SignSegment[], openEnd: string, overrides: Overrides): FixSegment[] {
  return rows.map(row => {
    const signed_id = Number(row.signed_id)
    const day = row.date || rows[0]!.date || today()
    const endDay = isSet(row.is_next_day) && m(day).isValid() ? m(day).add(1, 'day').format('YYYY-MM-DD') : day
    const times = {
      siged_time: `${day} ${row.siged_time || '00:00'}:00`,
      end_time: row.end_time ? `${endDay} ${row.end_time}:00` : isSet(row.in_shift) ? openEnd : '',
    }
    return { signed_id, ...times, ...overrides[signed_id] }
  })
}

export const readToday = async (worker_user_id: number) =>
  (await readSheet({ worker_user_id, mode: 'day', date: today() })).rows

/** Whoever is named no time stops when it is saved. By then the leader may have been checking for long. */
export const endTimes = (rows: readonly EndRow[], saved: string) =>
  Object.fromEntries(rows.filter(({ end_time }) => end_time && end_time !== saved).map(({ signed_id, end_time }) => [signed_id, end_time]))

/** The answer says what has become of it. */
export const endWork = addOnce('下班', {
  isOnly: true,
  about: ({ rows }) => rows.map(({ name }) => name).join('、'),
  under: ({ rows }) => rows.map(({ signed_id }) => signed_id).join(),
  // When somebody stops whom the leader names no time depends on when it is saved.
  toSend: (rows: readonly EndRow[], overrides: Overrides) => ({ rows, overrides }),
  async send({ rows, overrides }) {
    const here = await locate({ purpose: '一键下班需要定位', limit: 15000, late: '获取定位超时，请检查系统定位权限后重试' })
    const ends = endTimes(rows, now())
    const answer = await api.teamSignBatchEnd<{ count?: number; failed_signed_ids?: unknown[] | null } | null>({
      ...here,
      signed_ids: rows.map(({ signed_id }) => signed_id),
      ...(Object.keys(ends).length && { end_times: JSON.stringify(ends) }),
      ...(Object.keys(overrides).length && { seg_overrides: JSON.stringify(overrides) }),
    })
    const { count, failed_signed_ids } = settingsOf(answer)
    const failed = failed_signed_ids?.length
    return { message: failed ? `完成 ${count ?? 0} 人，${failed} 人失败` : answer.message || SAVED }
  },
  /** Their sign-ins stood there before; what is new is that they have ended. */
  async list({ rows }) {
    const open = await listOpen({})
    const isOpen = (row: EndRow) => open.some(({ signed_id }) => Number(signed_id) === row.signed_id)
    return rows.some(isOpen) ? [] : [{}]
  },
  said: SAVED,
  // Somebody may have signed out by themselves meanwhile, at another time.
  async change(_, { rows, overrides }) {
    const named = Object.fromEntries(rows.filter(({ end_time }) => end_time).map(row => [row.signed_id, row]))
    for (const row of rows) if (row.worker_user_id) await correctDay(row, { ...named, ...overrides })
    return { message: SAVED }
  },
})

/** Once somebody's work has ended, its times are corrected like those of any day. */
async function correctDay({ worker_user_id, siged_time }: EndRow, overrides: Overrides) {
  const date = siged_time.slice(0, 10)
  const { rows } = correctionOf(date, (await readSheet({ mode: 'day', date, worker_user_id })).rows)
  const segments = correctChanged(rows.map(row => ({ ...row, ...timesIn(overrides[row.signed_id]) })), rows)
  if (segments.length) await correct({ worker_user_id, date, reason: '组长校正工时', segments })
}

const timesIn = (fixed?: SegmentOverride) => fixed && {
  siged_date: fixed.siged_time.slice(0, 10),
  siged_time: shortTime(fixed.siged_time),
  end_time: shortTime(fixed.end_time),
  end_next_day: Number(fixed.end_time.slice(0, 10) > fixed.siged_time.slice(0, 10)) as 0 | 1,
}
