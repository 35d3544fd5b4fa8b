import { ref, shallowRef } from 'vue'
import { busy } from './busy'
import type { Answer } from './request'

/**
 * What a page shows of one thing, loaded under the overlay. Where it couldn't be loaded, `hasFailed` calls for a
 * `FailedLoad`, whose button tries again.
 */
export function useRecord<T>(ask: () => Promise<Answer<T>>, { isSilent = false } = {}) {
  const record = shallowRef<T>()
  const hasFailed = ref(false)

  async function load() {
    hasFailed.value = false
    try {
      record.value = (await (isSilent ? ask() : busy(ask()))).data
    } catch {
      // The user has been told why; what stands already stays.
      hasFailed.value = record.value === undefined
    }
  }

  return { record, hasFailed, load }
}
