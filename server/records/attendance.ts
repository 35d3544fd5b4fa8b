import dayjs from 'dayjs'
import type { Params } from '../params'
import { Refusal } from '../refusal'
import { one, type State } from '../state'
import { mayUse } from './menu'
import { topNode, type AttendanceScheme, type Point } from './organisation'
import { companyOf, isInView, userOf, type Person, type User } from './people'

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
  end?: {
    at: string
    from: Point
    /** The work goes on at another place, where the person still has to sign in. */
    isTransfer: boolean
    isOutOfRange: boolean
  }
}

/** An anonymous report about recorded work time. */
export interface SignInReport {
  id: number
  reporterId: number
  content: string
  filedAt: string
  /** Ids of users. */
  readBy: number[]
}

export const TIME = 'YYYY-MM-DD HH:mm:ss'

/** Where the phone of the caller is. */
export const position = (params: Params): Point => ({ longitude: params.number('longitude'), latitude: params.number('latitude') })

export const dayOf = (signIn: SignIn) => signIn.startedAt.slice(0, 10)

/** Oldest first. */
export const signInsOf = (state: State, user: User) =>
  state.signIns.filter(signIn => userOf(state, one(state.persons, signIn.personId)) === user)

/** A team's night shift that is still open belongs to today too. */
export function signInsOfToday(state: State, user: User) {
  const today = state.now().format('YYYY-MM-DD')
  return signInsOf(state, user).filter(signIn => dayOf(signIn) === today || (signIn.leaderPersonId && !signIn.end))
}

export function openSignIn(state: State, user: User, id: number, kind: 'personal' | 'team') {
  const signIn = signInsOf(state, user).find(signIn => signIn.id === id && !signIn.end)
  if (!signIn || Boolean(signIn.leaderPersonId) !== (kind === 'team')) throw new Refusal('没有可签退的签到记录')
  return signIn
}

export const workedMinutes = ({ startedAt, end }: SignIn) => dayjs(end?.at).diff(startedAt, 'minute')

/** A node without a scheme of its own follows the nearest one above it, a project without a tree follows its company. */
export function schemeOf(state: State, person: Person): AttendanceScheme | undefined {
  const schemeAt = (nodeId?: number): AttendanceScheme | undefined => nodeId
    ? state.schemes.find(scheme => scheme.nodeId === nodeId) ?? schemeAt(one(state.nodes, nodeId).parentId)
    : undefined
  return schemeAt(person.nodeId) ?? schemeAt(topNode(state, companyOf(state, person).id)?.id)
}

export const unreadReports = (state: State, reader: Person) => mayUse(reader, 'jubaoxinxi')
  ? state.signInReports.filter(({ reporterId, readBy }) =>
    isInView(state, reader, one(state.persons, reporterId)) && !readBy.includes(userOf(state, reader).id))
  : []
