import { ref, shallowRef, type Ref } from 'vue'
import { onShowRefresh } from '@/kit/pages'
import { busy } from './busy'
import { latest } from './latest'

interface Loading {
  /** Without the overlay. */
  isSilent?: boolean
}

function useLoading<T>(target: Ref<T | undefined>, ask: () => Promise<T>, apply: (answer: T) => void, { isSilent }: Loading) {
  const hasFailed = ref(false)
  const turns = latest()

  async function load() {
    const isCurrent = turns.start()
    hasFailed.value = false
    try {
      const answer = await (isSilent ? ask() : busy(ask()))
      if (isCurrent()) apply(answer)
    } catch {
      // The user has been told why; what stands already stays.
      if (isCurrent()) hasFailed.value = target.value === undefined
    }
  }
  return { hasFailed, load }
}

/**
 * One thing that a page shows: loaded by itself, and again once a page above has saved something. Where it couldn't be
 * loaded, `hasFailed` calls for a `FailedLoad`, whose button tries again.
 */
export function useRecord<T>(ask: () => Promise<T>, loading: Loading = {}) {
  const record = shallowRef<T>()
  const { hasFailed, load } = useLoading(record, ask, answer => { record.value = answer }, loading)
  onShowRefresh(load)
  return { record, hasFailed, load }
}

/** One thing that a page lets change: loaded once, so that nothing is ever put over what was typed. */
export function useForm<T extends object>(ask: () => Promise<T>, loading: Loading = {}) {
  const form = ref() as Ref<T | undefined>
  const { hasFailed, load } = useLoading(form, ask, answer => { form.value ??= answer }, loading)
  void load()
  return { form, hasFailed, load }
}
