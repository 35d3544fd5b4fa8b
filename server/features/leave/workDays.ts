import dayjs from 'dayjs'
import { one, type State } from '../../state'
import type { Person } from '../account/people'
import type { Request } from '../approvalFlow/requests'
import { schemeOf } from '../organisation/attendanceSchemes'
import { leave, leaveTypes, type Leave } from './leaves'

/** Where nobody has set any hours. */
const USUAL_START = '07:00'

/** When somebody's work begins, on whatever day. */
export const startTime = (state: State, person: Person) => schemeOf(state, person)?.starttime.slice(0, 5) || USUAL_START

/** The same of one day; nothing on a day off. */
export function startOfWork(state: State, person: Person, date: string) {
  const { days = [1, 2, 3, 4, 5], auto_holiday } = schemeOf(state, person) ?? {}
  const special = auto_holiday ? state.holidays.find(holiday => holiday.date === date) : undefined
  const isWorked = special ? special.type === 1 : days.includes(dayjs(date).day() || 7)
  return isWorked ? `${date} ${startTime(state, person)}` : undefined
}

/** Whether a leave of one of these people takes working hours of a day. */
export function takesHours(state: State, persons: readonly Person[], date: string, { applicantId, facts }: Request<Leave>) {
  const person = persons.find(({ id }) => id === applicantId)
  const start = person && startOfWork(state, person, date)
  return Boolean(start) && facts.from.slice(0, 10) <= date && facts.to > start!
}

export const leavesOn = (state: State, persons: readonly Person[], date: string) => leave.granted(state)
  .filter(request => takesHours(state, persons, date, request))
  .map(({ facts }) => one(leaveTypes, facts.typeId))
