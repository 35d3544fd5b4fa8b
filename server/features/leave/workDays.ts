import dayjs from 'dayjs'
import { one, type State } from '../../state'
import type { Person } from '../account/people'
import type { Request } from '../approvalFlow/requests'
import { schemeOf } from '../organisation/attendanceSchemes'
import { leave, leaveTypes, type Leave } from './leaves'

/** The days from one moment to another. */
export function datesBetween(from: string, to: string) {
  const days = dayjs(to.slice(0, 10)).diff(from.slice(0, 10), 'day') + 1
  return Array.from({ length: days }, (_, day) => dayjs(from).add(day, 'day').format('YYYY-MM-DD'))
}

/** Where nobody has set any hours. */
const USUAL_START = '07:00'

/** When somebody's work begins, on whatever day. */
export const startTime = (state: State, person: Person) => schemeOf(state, person)?.starttime.slice(0, 5) || USUAL_START

export function isWorkday(state: State, person: Person, date: string) {
  const { days = [1, 2, 3, 4, 5], auto_holiday } = schemeOf(state, person) ?? {}
  const special = auto_holiday ? state.holidays.find(holiday => holiday.date === date) : undefined
  return special ? special.type === 1 : days.includes(dayjs(date).day() || 7)
}

/** Whether a leave of one of these people takes working hours of a day. Without fixed hours these count from midnight. */
export function takesHours(state: State, persons: readonly Person[], date: string, { applicantId, facts }: Request<Leave>) {
  const person = persons.find(({ id }) => id === applicantId)
  if (!person || !isWorkday(state, person, date)) return false
  const { worktype, starttime = '' } = schemeOf(state, person) ?? {}
  const start = (worktype !== 1 && starttime.slice(0, 5)) || '00:00'
  return facts.from.slice(0, 10) <= date && facts.to > `${date} ${start}`
}

export const leavesOn = (state: State, persons: readonly Person[], date: string) => leave.granted(state)
  .filter(request => takesHours(state, persons, date, request))
  .map(({ facts }) => one(leaveTypes, facts.typeId))
