/*
 * Checks a phone and password and opens a session, whose random token then stands for the user. A
 * login finds the user by phone, compares the hashes, passes the outcome through `unlock`, which
 * counts wrong tries, and only then asks whether the user has left. Sessions and applications for
 * reinstatement are kept in the shared state. Other features open, find and end sessions through
 * the exported functions.
 */
import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import { publicPost, Reply, type Feature } from '../../feature'
import { LOGIN_EXPIRED, Refusal } from '../../refusal'
import { TIME, type State } from '../../state'
import { menuOf } from '../organisation/menu'
import { currentPerson, hasLeft, userByPhone, type User } from './people'
import { unlock } from './wrongTries'

declare module '../../state' {
  interface State {
    sessions: Session[]
    reinstatements: Reinstatement[]
  }
}

export interface Session {
  token: string
  userId: number
  /** Where its owner works on this device: on the phone they may be on site, in the browser in the office. */
  personId?: number
}

/** The application of somebody who left to be taken back on. */
interface Reinstatement {
  id: number
  userId: number
  appliedAt: string
}

export const login: Feature = {
  tables: ['sessions', 'reinstatements'],
  operations: [
    publicPost('user/loginpost', ({ state, params }) => {
      const phone = params.text('mobile')
      const owner = userByPhone(state, phone)
      const isRight = owner && passwordFits(params.text('password'), owner.password)
      // An unknown phone and a wrong password both arrive here as a falsy value, so both count as
      // a try and get the same message.
      const user = unlock(state, phone, 'password', isRight && owner, '手机号或密码错误')
      // Comes after `unlock`, so only somebody with the right password learns that the account has
      // left.
      if (hasLeft(state, user)) throw new Refusal('您已离职，无法登录', LOGIN_EXPIRED)

      const person = currentPerson(state, user)
      const menu = person ? menuOf(state, person) : []
      return {
        token: openSession(state, user),
        app_menu: menu,
        AppSoftType: menu.flatMap(group => group.child),
        app_version: params.number('app_version'),
      }
    }),

    publicPost('user/applyResumeWork', ({ state, params }) => {
      const user = userByPhone(state, params.text('mobile'))
      if (!user || !hasLeft(state, user)) throw new Refusal('该账号没有离职，无需申请复职')
      if (state.reinstatements.some(({ userId }) => userId === user.id)) throw new Refusal('您已申请过复职，请等待审核')
      state.add(state.reinstatements, { userId: user.id, appliedAt: state.now().format(TIME) })
      return new Reply(null, { message: '申请成功，请耐心等待审批' })
    }),
  ],
}

export function openSession(state: State, user: User) {
  // Without any place `personId` stays undefined, so newcomers get a session too.
  const session = { token: randomBytes(16).toString('hex'), userId: user.id, personId: currentPerson(state, user)?.id }
  state.sessions.push(session)
  return session.token
}

export function sessionOf(state: State, token: string) {
  const session = state.sessions.find(session => session.token === token)
  if (!session) throw new Refusal('登录过期', LOGIN_EXPIRED)
  return session
}

export function endSessions(state: State, user: User) {
  // Ends the user's sessions on all devices, not just the one that calls.
  state.sessions = state.sessions.filter(({ userId }) => userId !== user.id)
}

/** The cost is low, since nobody's secret is kept here and every start hashes all accounts. */
const digest = (password: string, salt: string) => scryptSync(password, salt, 32, { N: 256 })

export function hashPassword(password: string) {
  const salt = randomBytes(8).toString('hex')
  // Both parts are hex, so the colon can only be the separator at which `passwordFits` splits.
  return `${salt}:${digest(password, salt).toString('hex')}`
}

/** Whoever has no password can't log in. */
function passwordFits(password: string, hash: string) {
  // Without a stored digest the buffers below would differ in length, for which `timingSafeEqual`
  // throws instead of returning false.
  if (!hash) return false
  const [salt = '', expected = ''] = hash.split(':')
  return timingSafeEqual(digest(password, salt), Buffer.from(expected, 'hex'))
}
