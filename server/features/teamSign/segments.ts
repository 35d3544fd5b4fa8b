import dayjs from 'dayjs'
import { one, type State } from '../../state'
import type { Person } from '../account/people'
import type { SignIn } from '../signIn/attendance'
import { dayOf, workedMinutes } from '../signIn/shifts'

/** All figures of team sign-in, worked out from the same stretches of work. */

const DAY_MINUTES = 600

/** What has been worked; a stretch that still lasts counts for nothing yet. */
export const minutesIn = (segments: readonly SignIn[]) =>
  segments.filter(({ end }) => end).reduce((sum, segment) => sum + workedMinutes(segment), 0)

/** Ten hours make a day. */
export const workDays = (minutes: number) => Math.round(minutes * 100 / DAY_MINUTES) / 100
export const sumOfDays = (days: readonly number[]) => Math.round(days.reduce((sum, day) => sum + day * 100, 0)) / 100

/** What somebody has worked, as the sum of the days that their sheet shows. */
export function workDaysIn(segments: readonly SignIn[]) {
  const dates = [...new Set(segments.map(dayOf))]
  return sumOfDays(dates.map(date => workDays(minutesIn(segments.filter(segment => dayOf(segment) === date)))))
}
export const hoursText = (minutes: number) => `${(Math.round(minutes / 6) / 10).toFixed(1)}h`

const timeOf = (at: string) => at.slice(11, 16)

/** The stretches that somebody worked for a leader's code, in a month or on a day. A night shift is today's too while it lasts. */
export function segmentsOf(state: State, person: Person, period: string) {
  const isToday = period === state.now().format('YYYY-MM-DD')
  return state.signIns.filter(({ personId, leaderPersonId, startedAt, end }) =>
    leaderPersonId && personId === person.id && (startedAt.startsWith(period) || (isToday && !end)))
}

export function describeSegment(state: State, segment: SignIn, day: readonly SignIn[], canCorrect: boolean) {
  const { id, end, startedAt, projectId, signatureUrl } = segment
  const { name, address } = one(state.projects, projectId)
  return {
    signed_id: id,
    date: dayOf(segment),
    siged_time: timeOf(startedAt),
    end_time: end ? timeOf(end.at) : '',
    is_next_day: end && dayjs(end.at).isAfter(startedAt, 'day') ? 1 : 0,
    in_shift: end ? 0 : 1,
    can_correct: canCorrect ? 1 : 0,
    address,
    project_name: name,
    sign_source_text: '扫码',
    minutes_text: end ? hoursText(workedMinutes(segment)) : '',
    day_total_minutes_text: hoursText(minutesIn(day)),
    day_work_days: String(workDaysIn(day)),
    signature_url: signatureUrl ?? '',
  }
}
