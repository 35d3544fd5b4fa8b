import dayjs from 'dayjs'
import type { State } from '../../state'
import { personsOf, type Identity } from '../account/people'
import { leave } from '../leave/leaves'
import { isWorkday, takesHours } from '../leave/workDays'
import { datesIn, dayOf, workedMinutes, type SignIn } from '../signIn/attendance'
import { payOn } from './pay'

/** What a day brings, or several, and in which parts that is told: amounts in whole cents, leaves and hours in hundredths. */
export const partsOf = {
  dueDays: 1, casual: 100, sick: 100, absent: 1, workedDays: 1, workedHours: 100, allowanceDay: 1, allowanceMonth: 1, total: 1,
}
export type Earnings = Record<keyof typeof partsOf, number>

export interface Day extends Earnings {
  /** What it was worked out from. Only once that has changed is a day that was paid looked at again. */
  records: string
}

const DAY = 'YYYY-MM-DD'
export const monthOf = (date: string) => date.slice(0, 7)
export const monthBefore = (date: string) => dayjs(date).subtract(1, 'month').format('YYYY-MM')

export function datesBetween(from: string, to: string) {
  const days = dayjs(to).startOf('day').diff(dayjs(from).startOf('day'), 'day')
  return Array.from({ length: days + 1 }, (_, day) => dayjs(from).add(day, 'day').format(DAY))
}

const isRejected = ({ check, review }: SignIn) => check?.isAgreed === false || review?.isOnDuty === false

/** What the reviewer has settled holds. */
const paidMinutes = (shift: SignIn) => (shift.review ? Math.round(shift.review.hours * 60) : workedMinutes(shift))

/** What a day has brought somebody, once it is over. */
export function earnedOn(state: State, identity: Identity, date: string): Day | undefined {
  const places = state.persons.filter(({ identityId }) => identityId === identity.id)
  const place = personsOf(state, identity)[0] ?? places[0]!
  const isDue = (date: string) => isWorkday(state, place, date)
  const due = isDue(date)

  const leaves = leave.granted(state).filter(request => takesHours(state, places, date, request)).map(({ facts }) => facts)
  /** A leave of two hours takes no whole day. */
  const partOff = (type: number) => (due ? Math.min(1, leaves.filter(({ typeId }) => typeId === type)
    .reduce((sum, { from, to, days }) => sum + days / datesBetween(from, to).filter(isDue).length, 0)) : 0)
  const [casual, sick] = [partOff(81), partOff(82)]

  // What somebody forgot to end before they left stays without an end.
  const shifts = state.signIns.filter(({ personId, end }) => places.some(({ id }) => id === personId) && (end || !identity.leftAt))
  const begun = shifts.filter(shift => dayOf(shift) === date)
  const worked = begun.filter(shift => !isRejected(shift)).map(paidMinutes)
  const minutes = worked.reduce((sum, minutes) => sum + minutes, 0)

  // Office people sign in hardly ever, and newcomers are due from their first day.
  const recently = monthBefore(date)
  const signsIn = places.some(({ projectId }) => projectId) && shifts.map(dayOf).some(day => day > recently && day <= date)
  const absent = due && signsIn && !worked.length && !leaves.length
  if (begun.some(({ end }) => !end) || (absent && date === state.now().format(DAY))) return

  const pay = payOn(state, identity.id, date)
  const { type = 0, salary = 0, allowanceDay = 0, allowanceMonth = 0 } = pay ?? {}
  const present = due && !absent ? 1 - casual : 0
  const partOfMonth = due ? 1 / datesIn(monthOf(date)).filter(isDue).length : 0
  const wage = {
    0: salary * partOfMonth * present,
    1: worked.length ? salary : 0,
    2: salary * minutes / 60,
    3: salary / 12 * partOfMonth * present,
  }[type]
  const [byDay, byMonth] = [present > sick ? allowanceDay : 0, allowanceMonth * partOfMonth]
  return {
    records: JSON.stringify([pay, leaves, worked]),
    dueDays: Number(due),
    casual,
    sick,
    absent: Number(absent),
    workedDays: Math.min(1, worked.length),
    workedHours: minutes / 60,
    allowanceDay: byDay,
    allowanceMonth: byMonth,
    total: wage + byDay + byMonth,
  }
}
