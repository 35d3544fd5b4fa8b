import { storage } from '@/kit/storage'
import type { Id } from './answers'

/** What a form has sent while nobody knows what has become of it. */
export interface Attempt {
  id: number
  /** In which of their identities the user sent it. */
  person?: Id
  /** The form that it came from: its draft, or the address of its page. */
  place: string
  kind: string
  /** What makes it, and whose or which record it is. */
  name: string
  sent: object
  /** The newest record of its kind before it went out; missing where nobody knew. */
  newest?: number
  /** It has arrived by now, and what was sent last corrects it. */
  row?: object
  /** The server takes no more corrections. */
  isFixed?: true
  /** Its connection has ended. Where the app itself did, the server may still be at work on it. */
  hasEnded?: true
  /** The draft as it was sent, until the user has heard what has become of it. */
  draft?: object
}

interface Sending<T> {
  work: () => Promise<T>
  isLost: (failure: unknown) => boolean
  /** Where that becomes known only meanwhile. */
  newest?: Promise<number | undefined>
}

const KEY = 'attempts'
/** Enough for all that anybody leaves open, and no weight for the phone. */
const MOST = 50

const MINUTE_MS = 60_000

const underWay = new Set<number>()
/** Of those of an earlier life of the app nobody has heard how they ended. */
const begunHere = new Set<number>()
const all = () => storage.get<Attempt[]>(KEY) ?? []
const currentPerson = () => storage.get<{ org_self_person_id?: Id }>('info')?.org_self_person_id

/** They last until they are settled, whatever becomes of the form, its page or the app. */
export const attempts = {
  /** Those of a form whose answer got lost. */
  lostFrom: (place: string, kind: string) => all().filter(attempt =>
    attempt.place === place && attempt.kind === kind && attempt.person === currentPerson() && !underWay.has(attempt.id)),

  mayStillCome: ({ id, hasEnded }: Attempt) => !begunHere.has(id) && !hasEnded && Date.now() - id < MINUTE_MS,

  keep(attempt: Attempt) {
    storage.set(KEY, [...all().filter(({ id }) => id !== attempt.id), attempt].slice(-MOST))
  },

  /** Unless it is settled by now. */
  change({ id }: Attempt, facts: Partial<Attempt>) {
    const now = all().find(attempt => attempt.id === id)
    if (now) attempts.keep({ ...now, ...facts })
  },

  settle({ id }: Attempt) {
    storage.set(KEY, all().filter(attempt => attempt.id !== id))
  },

  /** While it waits for its answer nobody takes it for lost. What the server has refused is settled, too. */
  async during<T>(begun: Omit<Attempt, 'id' | 'person'>, { work, isLost, newest }: Sending<T>) {
    const attempt = { ...begun, id: Math.max(Date.now(), ...all().map(({ id }) => id + 1)), person: currentPerson() }
    attempts.keep(attempt)
    underWay.add(attempt.id)
    begunHere.add(attempt.id)
    void newest?.then(newest => attempts.change(attempt, { newest }))
    try {
      const answer = await work()
      attempts.settle(attempt)
      return answer
    } catch (failure) {
      // A page that is loaded anew breaks off its requests, too, and is gone by then.
      if (isLost(failure)) setTimeout(() => attempts.change(attempt, { hasEnded: true }), 500)
      else attempts.settle(attempt)
      throw failure
    } finally {
      underWay.delete(attempt.id)
    }
  },
}
