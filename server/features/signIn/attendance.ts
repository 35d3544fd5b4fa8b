import dayjs, { type Dayjs } from 'dayjs'
import { get, post, type Feature, type MemberCall } from '../../feature'
import type { Params } from '../../params'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { currentPerson, isEmployed, mainSeat, ownPersons, userOf, type Person, type User } from '../account/people'
import { sendMessage } from '../notices/messages'
import { leave } from '../leave/leaves'
import { isWorkday, startTime } from '../leave/workDays'
import { distance, upwards, type Point } from '../organisation/organisation'
import { entryObstacle } from '../siteEntry/safetyExams'
import { dayOf, EARLY_MINUTES, isAtWork, isForgotten, isOfToday } from './shifts'
import { pointText, workplaceOf } from './signInPlaces'

declare module '../../state' {
  interface State { signIns: SignIn[] }
}

/** One stretch of work, from signing in to signing out. Times are texts like `2025-03-12 07:42:00`. */
export interface SignIn {
  id: number
  personId: number
  projectId: number
  /** Only for a team sign-in: the team leader whose code was scanned. */
  leaderPersonId?: number
  /** Path of the picture, empty where none was asked for. */
  signatureUrl?: string
  startedAt: string
  startedFrom: Point
  workRemark: string
  /** Began as soon as the app was opened on site, until the worker scans the code of their crew. */
  isAutomatic?: boolean
  end?: {
    at: string
    from: Point
    /** The work goes on at another place, where the person still has to sign in. */
    isTransfer: boolean
    isOutOfRange: boolean
  }
}

export const attendance: Feature = {
  tables: ['signIns'],

  seed(state, { housing, managerOnSite, workerOnSite, guestOnSite }) {
    const now = state.now()

    const signIn = (person: Person, start: Dayjs, workRemark: string, end?: Dayjs, leader?: Person) =>
      state.add(state.signIns, {
        personId: person.id,
        projectId: housing.id,
        startedAt: start.format(TIME),
        startedFrom: housing.position,
        workRemark,
        ...(leader && { leaderPersonId: leader.id }),
        ...(end && { end: { at: end.format(TIME), from: housing.position, isTransfer: false, isOutOfRange: false } }),
      })

    for (let daysAgo = 14; daysAgo > 0; daysAgo--) {
      const day = now.subtract(daysAgo, 'day').startOf('day')
      if (day.day() === 0) continue
      const [morning, evening] = [day.hour(6).minute(50 + daysAgo % 9), day.hour(17).minute(35 + daysAgo)]
      signIn(managerOnSite, morning, '现场管理', evening)
      signIn(guestOnSite, morning, '', evening, managerOnSite)
      // Ill for two days.
      if (daysAgo !== 4 && daysAgo !== 5) signIn(workerOnSite, morning, '钢筋绑扎', evening)
    }

    const hoursAgo = (hours: number) => {
      const time = now.subtract(hours, 'hour')
      return time.isSame(now, 'day') ? time : now.startOf('day')
    }
    signIn(managerOnSite, hoursAgo(3), '现场管理')
    signIn(guestOnSite, hoursAgo(2), '', undefined, managerOnSite)
  },

  operations: [
    get('signed/maxsigned', ({ state, user }) => {
      const place = signInsOf(state, user).at(-1) ?? currentPerson(state, user)
      return { proid: place?.projectId ?? 0 }
    }),

    get('v5/signed/checksigned', call => {
      if (call.params.has('latitude')) signInAutomatically(call)
      remindOfForgotten(call)
      return signState(call)
    }),

    post('signed/modifypost', ({ state, user, params }) => {
      const signIn = openSignIn(state, user, params.number('id'), 'personal')
      signIn.end = {
        at: state.now().format(TIME),
        from: position(params),
        isTransfer: params.number('isturn') === 1,
        isOutOfRange: params.number('is_anomaly') === 1,
      }
    }),
  ],
}

function signState({ state, user }: MemberCall) {
  const today = signInsOfToday(state, user)
  const current = today.find(signIn => !signIn.end)
  if (!current) return { signed: 0, turn: today.at(-1)?.end?.isTransfer ? 1 : 0 }

  const { name, office } = workplaceOf(state, one(state.persons, current.personId))
  return {
    signed: 1,
    is_team_signed: current.leaderPersonId ? 1 : 0,
    data: { ID: current.id, WorkRemark: current.workRemark },
    count: today.filter(signIn => signIn.end?.isTransfer).length,
    proname: name,
    prodata: office ? { PrjPositionXYVal: pointText(office.position), SignRange: office.signRange } : {},
  }
}

const REST_HOURS = 6

/** A leave that begins later takes only the rest of the day. */
const MORNING_HOURS = 4

/** Who looks into the app at another time, on a day off or on leave isn't at work for that. */
function beginsWork(state: State, person: Person) {
  const today = state.now().format('YYYY-MM-DD')
  const start = dayjs(`${today} ${startTime(state, person)}`)
  if (!isWorkday(state, person, today) || Math.abs(start.diff(state.now(), 'minute')) > EARLY_MINUTES) return false
  const own = ownPersons(state, userOf(state, person)).map(({ id }) => id)
  return !leave.granted(state).some(({ applicantId, facts }) => own.includes(applicantId)
    && start.isBefore(facts.to) && start.add(MORNING_HOURS, 'hour').isAfter(facts.from))
}

/**
 * Signs people in who open the app on their site when their work begins there, or goes on there. Whoever has signed out
 * for the day stays signed out, and rests after a night shift.
 */
function signInAutomatically({ state, user, params }: MemberCall) {
  const awake = state.now().subtract(REST_HOURS, 'hour').format(TIME)
  const last = signInsOfToday(state, user).at(-1) ?? signInsOf(state, user).filter(({ end }) => end && end.at > awake).at(-1)
  if (last && !last.end?.isTransfer) return

  const startedFrom = position(params)
  const person = ownPersons(state, user).find(person => {
    const project = state.projects.find(({ id }) => id === person.projectId)
    return project && !entryObstacle(state, person) && distance(project.position, startedFrom) <= project.signRange
      && (last || beginsWork(state, person))
  })
  if (!person) return

  state.add(state.signIns, {
    personId: person.id,
    projectId: person.projectId,
    startedAt: state.now().format(TIME),
    startedFrom,
    workRemark: '',
    isAutomatic: true,
    leaderPersonId: leaderFor(state, person),
  })
}

/** The type of the message that opens a correction. */
export const FORGOTTEN = 35

/** Whoever forgot to sign out is told so once. */
function remindOfForgotten({ state, user, person }: MemberCall) {
  for (const signIn of signInsOf(state, user).filter(signIn => isForgotten(state, signIn))) {
    if (state.messages.some(({ type, sendId }) => type === FORGOTTEN && sendId === signIn.id)) continue
    sendMessage(state, person.id, { type: FORGOTTEN, title: '签退提醒', content: `您${dayOf(signIn)}没有签退，请补卡`, sendId: signIn.id })
  }
}

/** The leader of the crew, if their code signs workers in by itself. */
function leaderFor(state: State, person: Person) {
  const crews = [...upwards(state, mainSeat(state, person).nodeId)].map(({ id }) => id)
  return state.teamCodes.find(({ signsByItself, leaderPersonId }) => {
    const leader = one(state.persons, leaderPersonId)
    return signsByItself && leader !== person && isEmployed(state, leader) && crews.includes(mainSeat(state, leader).nodeId)
  })?.leaderPersonId
}

/** Where the phone of the caller is. */
export const position = (params: Params): Point => ({ longitude: params.number('longitude'), latitude: params.number('latitude') })

/** The month that a request is about. */
export const monthIn = ({ params }: MemberCall) => `${params.text('year')}-${params.text('month').padStart(2, '0')}`

export const datesIn = (month: string) => Array.from({ length: dayjs(`${month}-01`).daysInMonth() }, (_, index) =>
  `${month}-${String(index + 1).padStart(2, '0')}`)

/** Oldest first. */
const signInsOf = (state: State, user: User) =>
  state.signIns.filter(signIn => userOf(state, one(state.persons, signIn.personId)) === user)

/** A night shift that still lasts belongs to today, too. */
export const signInsOfToday = (state: State, user: User) =>
  signInsOf(state, user).filter(signIn => isOfToday(state, signIn) || isAtWork(state, signIn))

export function openSignIn(state: State, user: User, id: number, kind: 'personal' | 'team') {
  const signIn = signInsOf(state, user).find(signIn => signIn.id === id && isAtWork(state, signIn))
  if (!signIn || Boolean(signIn.leaderPersonId) !== (kind === 'team')) throw new Refusal('没有可签退的签到记录')
  return signIn
}
