import { addOnce } from '@/common/addOnce'
import type { Id, Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { minuteText } from '@/common/format'
import { m } from '@/common/m'
import { isStanding, ofFlow, type OwnRequestRow } from '@/features/approvalFlow/ownRequest'
import { postAt, type Place } from '@/features/approvalFlow/place'
import type { ChosenFlow } from '@/features/approvalFlow/tryFlow'
import { listLeaves } from './leaves'
import type { WorkScheme } from './LeaveTimeCalculator'
import { rounded } from './moments'
import { isNightShift } from './nightShift'

interface LeaveForm {
  dayofftype: Id
  startTime: string
  endTime: string
  days: number
  hours: number
  reason: string
  /** Of the leave that is changed, empty for one that is asked for again. */
  id?: Id
}

/** A leave as histories and details tell it. */
export interface LeaveRow extends OwnRequestRow {
  type_name?: string
  DayoffType?: Id
  StartDate?: string
  EndDate?: string
  AddDate?: string
  Days?: Numeric | null
  Day?: Numeric
  Hour?: Numeric | null
  minute_num?: Numeric
  Content?: string
  /** "日历天" where days off count too. */
  field?: string
}

/** Empty without a time. */
export const timeText = (time?: string | null) => minuteText(time, '')

/** An earlier request, or today's whole shift. */
export function beginLeave(dayofftype: Id, scheme: WorkScheme, row?: LeaveRow): LeaveForm {
  if (row) {
    return {
      dayofftype,
      startTime: timeText(row.StartDate),
      endTime: timeText(row.EndDate),
      days: Number(row.Days) || 0,
      hours: rounded(Number(row.minute_num) / 60) || 0,
      reason: row.Content ?? '',
      id: row.ID,
    }
  }
  const { workStartTime, workEndTime } = scheme
  const isKnown = workStartTime && workEndTime
  const now = m()
  const isNight = isNightShift(scheme)
  // Until the morning it is still the night that began yesterday.
  const first = isNight && now.format('HH:mm') < workEndTime! ? now.subtract(1, 'day') : now
  const last = isNight ? first.add(1, 'day') : first
  return {
    dayofftype,
    startTime: isKnown ? `${first.format('YYYY-MM-DD')} ${workStartTime}` : '',
    endTime: isKnown ? `${last.format('YYYY-MM-DD')} ${workEndTime}` : '',
    days: 0,
    hours: 0,
    reason: '',
  }
}

/** A start behind the end takes it along: to the same time of its own day or night, or at least up to itself. */
export function endAfter(startTime: string, endTime: string, scheme: WorkScheme = {}) {
  if (!startTime || !endTime || startTime <= endTime) return endTime
  const sameDay = startTime.slice(0, 10) + endTime.slice(10)
  if (sameDay >= startTime) return sameDay
  return isNightShift(scheme) ? m(sameDay).add(1, 'day').format('YYYY-MM-DD HH:mm') : startTime
}

/** So many hours as whole days of work, and what is left. */
export function inWorkDays(hours: number, workSystem: number) {
  const full = Math.round(workSystem * 60)
  const minutes = Math.round(hours * 60)
  return { days: Math.floor(minutes / full), hours: rounded(minutes % full / 60) }
}

function toSend(form: LeaveForm, place: Place, workSystem: number, flow: ChosenFlow) {
  const { category, identities_id, project_id, division_id, person_id } = postAt(place)
  const length = inWorkDays(form.hours, workSystem)
  return {
    ...(form.id !== undefined && { id: form.id }),
    category,
    identities_id,
    project_id,
    division_id,
    person_id,
    DayoffType: form.dayofftype,
    Content: form.reason,
    Days: form.days,
    Day: length.days,
    total_Hour: form.hours,
    Hour: length.hours,
    StartDate: form.startTime,
    EndDate: form.endTime,
    ...flow,
  }
}

export const askForLeave = addOnce('请假申请', {
  toSend,
  send: api.dayoffAddPostV2,
  list: async (_, page) => ofFlow(await listLeaves({ name: '', ...page })),
  counts: isStanding,
  showsEnough: true,
  change: ({ ID: id }, leave) => api.dayoffAddPostV2({ ...leave, id }),
})
export const changeLeave = (...leave: Parameters<typeof toSend>) => api.dayoffAddPostV2(toSend(...leave))
