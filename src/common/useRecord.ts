import { computed, provide, ref, shallowRef, watch, type InjectionKey, type Ref } from 'vue'
import { onShow, onShowRefresh, topRoute } from '@/kit/pages'
import { busy } from './busy'
import { latest } from './latest'
import { useOthersChanges } from './othersChanges'
import { quietly } from './request'
import { sameRows } from './sameRows'
import { sentFrom } from './saving'

interface Loading {
  /** Without the overlay; what is asked may keep its failure to itself too. */
  isSilent?: boolean
}

interface Reloading extends Loading {
  /** Whenever the page is shown, only when a page above has saved something, or not by itself. */
  reloads?: 'shown' | 'saved' | 'never'
  /** What narrows it: a tab, filters, a searched text. A change empties it and loads it anew. */
  query?: () => unknown
  /** Each question keeps its answer, which stands at once when the user comes back to it, as to a tab. */
  keepsEach?: boolean
  /** What is being loaded again can't be used, and goes when it doesn't come: nobody may build changes on what no longer holds. */
  dropsOutdated?: boolean
}

/** Why something didn't come, in the server's words: a `FailedLoad` says so in its place. */
export const refusalKey: InjectionKey<Ref<string | undefined>> = Symbol('refusal')

type Ask<T> = (loading: Loading) => Promise<T>

export const refusalIn = (reason: unknown) => (typeof reason === 'string' ? reason : undefined)

function useLoading<T>(target: Ref<T | undefined>, ask: Ask<T>, apply: (answer: T) => void, usual: Loading, dropsOutdated = false) {
  const lastFailed = ref(false)
  const refusal = ref<string>()
  provide(refusalKey, refusal)
  const turns = latest()

  /** Answers whether it came. */
  async function load(loading = usual) {
    const isCurrent = turns.start()
    if (!loading.isSilent) lastFailed.value = false
    try {
      const answering = turns.whileCurrent(ask(loading))
      // What stands stays usable meanwhile.
      const isFree = loading.isSilent || (target.value !== undefined && !dropsOutdated)
      const answer = await (isFree ? answering : busy(answering))
      if (!isCurrent()) return false
      apply(answer)
      lastFailed.value = false
      return true
    } catch (reason) {
      if (!isCurrent()) return false
      // The user has been told why; what stands already stays.
      lastFailed.value = true
      refusal.value = refusalIn(reason)
      if (dropsOutdated) target.value = undefined
      return false
    }
  }
  return { hasFailed: computed(() => lastFailed.value && target.value === undefined), isOutdated: lastFailed, load }
}

/**
 * One thing that a page shows: loaded by itself, and again whenever the page is shown. Where it couldn't be loaded,
 * `hasFailed` calls for a `FailedLoad`, whose button tries again; `isOutdated` says so also of what still stands.
 */
export function useRecord<T>(
  ask: Ask<T>,
  { query = () => undefined, keepsEach, dropsOutdated, reloads = dropsOutdated ? 'saved' : 'shown', ...loading }: Reloading = {},
) {
  const record = shallowRef<T>()
  const question = () => JSON.stringify(query())
  let asked = question()
  const earlier = new Map<string, T>()
  let told = ''
  let keepsUnchanged = false
  const take = (answer: T) => {
    const before = record.value
    const earlierTold = told
    // Writing down a large sheet takes long, and only what comes again by itself is compared.
    told = reloads === 'shown' ? JSON.stringify([asked, answer]) : ''
    // Whoever only comes back goes on with what they have ticked or unfolded.
    if (keepsUnchanged && told === earlierTold) return
    record.value = Array.isArray(before) && Array.isArray(answer) ? sameRows(before, answer) as T : answer
    if (keepsEach) earlier.set(asked, record.value)
  }
  const { hasFailed, isOutdated, load: loadOnce } = useLoading(record, ask, take, loading, dropsOutdated)
  function load(how = loading, isQuiet = false) {
    keepsUnchanged = isQuiet
    const now = question()
    if (now !== asked) record.value = earlier.get(now)
    asked = now
    return loadOnce(how)
  }
  /** Nobody has asked for what is loaded again just because the page is shown. */
  const renew = () => quietly(() => load({ ...loading, isSilent: true }, true))
  if (reloads === 'shown') onShow(isOutdated => (isOutdated || record.value === undefined ? load() : renew()))
  else if (reloads === 'saved') onShowRefresh(() => load())
  else void load()
  watch(question, now => { if (now !== asked) void load() })
  return { record, hasFailed, isOutdated, load: (how?: Loading) => load(how) }
}

interface FormLoading extends Loading {
  /** Nothing of it is stored yet: what others change needn't come into it. */
  isNew?: boolean
}

/**
 * One thing that a page lets change: loaded once, so that nothing is ever put over what was typed. When it is sent, what
 * others have changed meanwhile comes into it; a form whose page stays open is saved by its `send`.
 */
export function useForm<T extends object>(ask: Ask<T>, { isNew = false, ...loading }: FormLoading = {}) {
  const form = ref() as Ref<T | undefined>
  /** Whoever comes back to a form that is still being saved would put back what they have just changed. */
  const askOnceSaved: Ask<T> = how => sentFrom(topRoute())?.then(() => ask(how)) ?? ask(how)
  const others = isNew ? undefined : useOthersChanges(form, () => askOnceSaved(loading))
  const { hasFailed, load } = useLoading(form, askOnceSaved, answer => {
    if (form.value) return
    others?.show(answer)
    form.value = answer
  }, loading)
  void load()
  return {
    form,
    hasFailed,
    load,
    send: <Answer>(sending: () => Promise<Answer>) => (others ? others.send(sending) : sending()),
    nameField: others?.nameField ?? (() => {}),
  }
}
