import { reactive, shallowRef, watchEffect } from 'vue'
import { busy } from './busy'
import { latest } from './latest'

/** What a field of a form offers. */
export interface Choices<Option extends object = object> {
  readonly list: readonly Option[]
  /** Waits until the list is there; one that didn't come, or was empty, is asked for again. */
  ready(): Promise<void>
}

/** Options that come from the server: again when what `ask` reads of the form changes; the latest answer counts. */
export function useChoices<Option extends object>(ask: () => Promise<readonly Option[]>): Choices<Option> {
  const list = shallowRef<readonly Option[]>([])
  const turns = latest()
  let loading = Promise.resolve()

  function load() {
    const isCurrent = turns.start()
    list.value = []
    loading = ask().then(options => {
      if (isCurrent()) list.value = options
    }, () => {
      // The user has been told why.
    })
  }
  watchEffect(load)

  return reactive({
    list,
    async ready() {
      await busy(loading)
      if (list.value.length) return
      load()
      await busy(loading)
    },
  }) as Choices<Option>
}
