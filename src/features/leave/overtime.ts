import { addOnce } from '@/common/addOnce'
import { recordOf, type Id, type Numeric, type PageQuery } from '@/common/answers'
import { api } from '@/common/api'
import { m } from '@/common/m'
import type { Answer } from '@/common/request'
import { ownPlace } from '@/features/account/userRecord'
import { isStanding, ofFlow, type OwnRequestRow } from '@/features/approvalFlow/ownRequest'
import { postAt, type Place } from '@/features/approvalFlow/place'
import type { ChosenFlow } from '@/features/approvalFlow/tryFlow'
import { timeText } from './leaveForm'
import { historyOf, type History } from './leaves'
import type { WorkScheme } from './LeaveTimeCalculator'
import { dayBreak, isNightShift } from './nightShift'
import type { Overtime } from './overtimeKind'

interface OvertimeForm {
  /** Of the overtime that is changed, empty for one that is asked for again. */
  id?: Id
  startTime: string
  endTime: string
  hours: number
  reason: string
}

export interface OvertimeRow extends OwnRequestRow {
  StartTime?: string
  EndTime?: string
  AddTime?: string
  /** In hours. */
  duration?: Numeric | null
  Days?: Numeric | null
  Reason?: string
}

export const tenths = (hours: number) => Math.round(hours * 10) / 10

/** An earlier request, or what has been worked since the end of today's shift. */
export function beginOvertime(scheme: WorkScheme, row?: OvertimeRow): OvertimeForm {
  if (row) {
    return {
      id: row.ID,
      startTime: timeText(row.StartTime),
      endTime: timeText(row.EndTime),
      hours: tenths(Number(row.duration) || 0),
      reason: row.Reason ?? '',
    }
  }
  const now = m()
  // A night shift ends on the day after its own.
  const lastDay = now.subtract(dayBreak(scheme), 'minute').add(Number(isNightShift(scheme)), 'day')
  const times = scheme.isFreeShift
    ? { startTime: '', endTime: '' }
    : { startTime: `${lastDay.format('YYYY-MM-DD')} ${scheme.workEndTime}`, endTime: now.format('YYYY-MM-DD HH:mm') }
  return { ...times, hours: 0, reason: '' }
}

function toSend({ id, startTime, endTime, hours, reason }: OvertimeForm, place: Place, flow: ChosenFlow) {
  const { category, identities_id, project_id, division_id, person_id } = postAt(place)
  return {
    ...(id !== undefined && { id }),
    category,
    identities_id,
    ProjID: project_id,
    division_id,
    person_id,
    Reason: reason,
    StartTime: startTime,
    EndTime: endTime,
    Days: hours,
    ...flow,
  }
}

export const askForOvertime = addOnce('加班申请', {
  toSend,
  send: api.workovertimeAdd,
  list: async (_, page) => ofFlow(await listOvertimes({ from: '', to: '', ...page })),
  counts: isStanding,
  showsEnough: true,
  change: ({ ID: id }, overtime) => api.workovertimeAdd({ ...overtime, id }),
})
export const changeOvertime = (...overtime: Parameters<typeof toSend>) => api.workovertimeAdd(toSend(...overtime))

export async function listOvertimes({ from, to, ...page }: { from: string; to: string } & PageQuery) {
  const stime = from && `${from} 00:00:00`
  const etime = to && `${to} 23:59:59`
  const answer = await api.workovertimeHistory<OvertimeRow[] | History<OvertimeRow>>({ stime, etime, ...page, ...ownPlace() })
  if (Array.isArray(answer.data)) return { rows: answer.data, count: answer.count ?? 0 }
  return historyOf(answer as Answer<History<OvertimeRow>>)
}

/** An older one, for whoever has asked for it. */
export const readOlderOvertime = async (id?: Id, type?: Numeric) =>
  recordOf(await api.v2OvertimeDetail<Overtime>({ id, ...(type && { type }) }))
