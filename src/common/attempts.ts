import { storage } from '@/kit/storage'
import type { Id } from './answers'
import { wait } from './timing'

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
  /** Until then the server may still be at work on it, even if the app was loaded anew. Missing once the connection has failed. */
  until?: number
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
const all = () => storage.get<Attempt[]>(KEY) ?? []
const currentPerson = () => storage.get<{ org_self_person_id?: Id }>('info')?.org_self_person_id

/** They last until they are settled, whatever becomes of the form, its page or the app. */
export const attempts = {
  /** Those of a form whose answer got lost. */
  lostFrom: (place: string, kind: string) => all().filter(attempt =>
    attempt.place === place && attempt.kind === kind && String(attempt.person) === String(currentPerson()) && !underWay.has(attempt.id)),

  keep(attempt: Attempt) {
    storage.set(KEY, [...all().filter(({ id }) => id !== attempt.id), attempt].slice(-MOST))
  },

  /** Unless it is settled by now. */
  change({ id }: Attempt, facts: Partial<Attempt>) {
    storage.set(KEY, all().map(attempt => (attempt.id === id ? { ...attempt, ...facts } : attempt)))
  },

  settle({ id }: Attempt) {
    storage.set(KEY, all().filter(attempt => attempt.id !== id))
  },

  /** While it waits for its answer nobody takes it for lost. What the server has refused is settled, too. */
  async during<T>(begun: Omit<Attempt, 'id' | 'person'>, { work, isLost, newest }: Sending<T>) {
    const id = Math.max(Date.now(), ...all().map(({ id }) => id + 1))
    const attempt = { ...begun, id, person: currentPerson(), until: id + MINUTE_MS }
    attempts.keep(attempt)
    underWay.add(id)
    void newest?.then(newest => attempts.change(attempt, { newest }))
    try {
      const answer = await work()
      attempts.settle(attempt)
      return answer
    } catch (failure) {
      if (!isLost(failure)) attempts.settle(attempt)
      else {
        // A reload of the app fails the request, too, and runs nothing after that: then the server may still be at work on it.
        await wait(0)
        attempts.change(attempt, { until: undefined })
      }
      throw failure
    } finally {
      underWay.delete(id)
    }
  },
}
