import type { Feature } from '../../feature'
import { Refusal } from '../../refusal'
import { TIME, type State } from '../../state'

declare module '../../state' {
  interface State { wrongTries: WrongTry[] }
}

interface WrongTry {
  /** Whose secret it was for. */
  phone: string
  kind: 'password' | 'code'
  at: string
}

export const wrongTries: Feature = { tables: ['wrongTries'] }

const MOST_TRIES = 10
const PAUSE_MINUTES = 15

/** What a secret leads to. After several wrong ones none is taken for a while, so that nobody finds it by trying. */
export function unlock<Found>(state: State, phone: string, kind: WrongTry['kind'], found: Found | undefined | false, message: string) {
  const since = state.now().subtract(PAUSE_MINUTES, 'minute').format(TIME)
  const tries = state.wrongTries.filter(wrong => wrong.phone === phone && wrong.kind === kind && wrong.at > since)
  if (tries.length >= MOST_TRIES) throw new Refusal(`错误次数过多，请${PAUSE_MINUTES}分钟后再试`)
  if (!found) {
    state.wrongTries.push({ phone, kind, at: state.now().format(TIME) })
    throw new Refusal(message)
  }
  state.wrongTries = state.wrongTries.filter(wrong => wrong.phone !== phone)
  return found
}
