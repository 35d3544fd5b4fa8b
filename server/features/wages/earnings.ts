import type { State } from '../../state'
import type { Identity } from '../account/people'
import { leave } from '../leave/leaves'
import { datesBetween, isWorkday, takesHours } from '../leave/workDays'
import { datesIn, type SignIn } from '../signIn/attendance'
import { dayOf, isAtWork, workedMinutes } from '../signIn/shifts'
import { agreedPays, type Pay } from './pay'

/** What a day brings, and what a slip tells of several: in days, hours and yuan. */
export const figures = [
  'dueDays', 'casualLeave', 'sickLeave', 'absentDays', 'workedDays', 'workedHours', 'allowanceDay', 'allowanceMonth', 'total',
] as const
export type Earnings = Record<typeof figures[number], number>

export interface Day extends Earnings {
  /** What it was worked out from. Only once that has changed is a day that was paid looked at again. */
  records: string
}

export const monthOf = (date: string) => date.slice(0, 7)

/** What each day from one to another has brought somebody, as soon as it is over. */
export function earnedDays(state: State, identity: Identity, from: string, to: string) {
  const { places, pays, shifts, leaves } = recordsOf(state, identity)
  const dates = datesBetween(from, to).filter(date => places[0]!.joinedAt.slice(0, 10) <= date && !isAway(identity, date))

  // Whoever has left is paid as they worked in the end.
  const held = places.filter(({ leftAt }) => !leftAt || leftAt === identity.leftAt)
  const workdays = new Map([...new Set(dates.map(monthOf))].map(month =>
    [month, datesIn(month).filter(date => isWorkday(state, held[0]!, date))]))
  // Only people who work on site alone have to sign in, from the day on which they first did.
  const firstShift = held.every(({ projectId }) => projectId) && Object.keys(shifts).sort()[0]

  return Object.fromEntries(dates.flatMap((date): [string, Day][] => {
    const pay = pays.find(({ facts }) => facts.from <= date)?.facts
    const ofMonth = workdays.get(monthOf(date))!
    const isDue = ofMonth.includes(date)
    const off = leaves.filter(({ dates }) => isDue && dates.includes(date))
    const begun = shifts[date] ?? []
    const worked = begun.filter(shift => !isRejected(shift))
    const isAbsent = isDue && !off.length && !worked.length && Boolean(firstShift && firstShift <= date)
    const mayStillCome = isAbsent && date === state.now().format('YYYY-MM-DD')
    const mayStillEarn = [1, 2].includes(pay?.type ?? 0) && begun.some(shift => isAtWork(state, shift))
    if (!pay || mayStillCome || mayStillEarn) return []

    /** A leave of two hours takes no whole day. */
    const partOff = (leaves: typeof off) => Math.min(1, leaves.reduce((sum, { partOf }) => sum + partOf(date), 0))
    const ofType = (typeId: number) => off.filter(({ facts }) => facts.typeId === typeId)
    const earned = earn(pay, {
      partOfMonth: isDue ? 1 / ofMonth.length : 0,
      off: partOff(off),
      casualLeave: partOff(ofType(81)),
      sickLeave: partOff(ofType(82)),
      isAbsent,
      // One that somebody forgot to end brings nothing until that is put right.
      shifts: worked.filter(({ end }) => end),
    })
    const { casualLeave, sickLeave, workedDays, workedHours } = earned
    const records = [pay, off.map(({ facts }) => facts), worked.length > 0, casualLeave, sickLeave, workedDays, workedHours]
    return [[date, { ...earned, records: JSON.stringify(records) }]]
  }))
}

/** The shifts stand by the days on which they began, the leaves with the days of work that they take. */
function recordsOf(state: State, identity: Identity) {
  const places = state.persons.filter(({ identityId }) => identityId === identity.id)
  const ids = new Set(places.map(({ id }) => id))
  const shifts: Record<string, SignIn[]> = {}
  for (const shift of state.signIns) if (ids.has(shift.personId)) (shifts[dayOf(shift)] ??= []).push(shift)
  const leaves = leave.granted(state).filter(({ applicantId }) => ids.has(applicantId)).map(request => {
    const { facts } = request
    const dates = datesBetween(facts.from, facts.to).filter(date => takesHours(state, places, date, request))
    const idle = dates.filter(date => !shifts[date])
    /** A day and a half takes all of the day without work, and half of the next one or of the one with some. */
    const partOf = (date: string) => (shifts[date]
      ? Math.max(0, facts.days - idle.length) / (dates.length - idle.length)
      : Math.min(1, Math.max(0, facts.days - idle.indexOf(date))))
    return { facts, dates, partOf }
  })
  return { places, pays: agreedPays(state, identity.id), shifts, leaves }
}

/** Before somebody who had left came back. */
const isAway = ({ away = [] }: Identity, date: string) => away.some(({ from, to }) => from.slice(0, 10) < date && date < to.slice(0, 10))

export const isRejected = ({ check, review }: SignIn) => check?.isAgreed === false || review?.isOnDuty === false

/** What the reviewer has settled holds. */
const paidMinutes = (shift: SignIn) => (shift.review ? Math.round(shift.review.hours * 60) : workedMinutes(shift))

/** How somebody spent a day. */
interface Attendance {
  /** What the day is of the month's working days; 0 on a day off. */
  partOfMonth: number
  /** All that was taken off, and what of it for which reason; in days. */
  off: number
  casualLeave: number
  sickLeave: number
  isAbsent: boolean
  shifts: SignIn[]
}

/** By the month and by the year people are paid for the working days, by the day and by the hour for what they have worked. */
function earn(pay: Pay, { partOfMonth, off, casualLeave, sickLeave, isAbsent, shifts }: Attendance): Earnings {
  const present = partOfMonth && !isAbsent ? 1 - casualLeave : 0
  // Whoever came in spite of a whole day off has worked all of it.
  const workedDays = pay.type === 1 && shifts.length ? 1 - off || 1 : 0
  const workedHours = pay.type === 2 ? shifts.reduce((sum, shift) => sum + paidMinutes(shift), 0) / 60 : 0
  const wage = {
    0: pay.salary * partOfMonth * present,
    1: pay.salary * workedDays,
    2: pay.salary * workedHours,
    3: pay.salary / 12 * partOfMonth * present,
  }[pay.type]
  // Nobody gets it for a day on which they were ill.
  const allowanceDay = present > sickLeave ? pay.allowanceDay : 0
  const allowanceMonth = pay.allowanceMonth * partOfMonth
  return {
    dueDays: partOfMonth ? 1 : 0,
    casualLeave,
    sickLeave,
    absentDays: isAbsent ? 1 : 0,
    workedDays,
    workedHours,
    allowanceDay: allowanceDay / 100,
    allowanceMonth: allowanceMonth / 100,
    total: (wage + allowanceDay + allowanceMonth) / 100,
  }
}
