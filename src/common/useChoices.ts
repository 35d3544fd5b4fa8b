import { reactive, shallowRef, watchEffect } from 'vue'
import { busy } from './busy'
import { latest } from './latest'

/** What a field of a form offers. */
export interface Choices<Option extends object = object> {
  readonly list: readonly Option[]
  /** Waits until the list is there; one that didn't come, or was empty, is asked for again. False when it still didn't come. */
  ready(): Promise<boolean>
}

/**
 * Options that come from the server: again when what `ask` reads of the form changes; the latest answer counts. `follow`
 * gets each new list, for a choice that is no longer among them.
 */
export function useChoices<Option extends object>(
  ask: () => Promise<readonly Option[]>, follow?: (list: readonly Option[]) => void,
): Choices<Option> {
  const list = shallowRef<readonly Option[]>([])
  const turns = latest()
  let loading: Promise<boolean>

  async function load() {
    const isCurrent = turns.start()
    list.value = []
    // Whoever refused has told the user why.
    const options = await ask().catch(() => undefined)
    if (options && isCurrent()) {
      list.value = options
      follow?.(options)
    }
    return options !== undefined
  }
  watchEffect(() => { loading = load() })

  return reactive({
    list,
    ready: () => busy(loading.then(() => list.value.length > 0 || (loading = load()))),
  }) as Choices<Option>
}
