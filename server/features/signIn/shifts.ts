import dayjs from 'dayjs'
import { one, type State } from '../../state'
import { startTime } from '../leave/workDays'
import type { SignIn } from './attendance'

/** A shift belongs to the day on which it began. */
export const dayOf = (signIn: SignIn) => signIn.startedAt.slice(0, 10)
export const isOfToday = (state: State, signIn: SignIn) => dayOf(signIn) === state.now().format('YYYY-MM-DD')

const LONGEST_SHIFT_HOURS = 16
const EVENING = '17:00'

/** So much earlier than their work begins people sign in. */
export const EARLY_MINUTES = 60

/** Whether somebody's next day of work has begun since yesterday's. */
const isNextDay = (state: State, { personId }: SignIn) =>
  state.now().add(EARLY_MINUTES, 'minute').format('HH:mm') >= startTime(state, one(state.persons, personId))

/**
 * Begun today or last night; what began by day lasts until the next day's work begins. Whoever hasn't signed out of an
 * older shift has forgotten to, and asks for a correction.
 */
export const isAtWork = (state: State, signIn: SignIn) => !signIn.end && (isOfToday(state, signIn)
  || (signIn.startedAt > state.ago(LONGEST_SHIFT_HOURS, 'hour') && (signIn.startedAt.slice(11) >= EVENING || !isNextDay(state, signIn))))

export const isForgotten = (state: State, signIn: SignIn) => !signIn.end && !isAtWork(state, signIn)

const MOST_MINUTES = 1440

/** Of the times as everybody reads them: without seconds. A forgotten shift counts for a day at most. */
export const workedMinutes = ({ startedAt, end }: SignIn) =>
  Math.min(MOST_MINUTES, dayjs(end?.at).startOf('minute').diff(dayjs(startedAt).startOf('minute'), 'minute'))
