import { reactive, shallowRef, watch, watchEffect } from 'vue'
import { onConnected } from '@/kit/network'
import { busy } from './busy'
import { latest } from './latest'

/** What a field of a form offers. */
export interface Choices<Option extends object = object> {
  readonly list: readonly Option[]
  /** The list didn't come. */
  readonly hasFailed: boolean
  /** Waits until the list is there; one that didn't come, or was empty, is asked for again. False when it still didn't come. */
  ready(): Promise<boolean>
}

interface AskedChoices<Option extends object> extends Choices<Option> {
  /** After a change of the list: what stands stays until the new one has come. */
  reload(): void
}

/**
 * Options that come from the server: again when what `ask` reads of the form changes; the latest answer counts. `follow`
 * gets each new list, for a choice that is no longer among them.
 */
export function useChoices<Option extends object>(
  ask: () => Promise<readonly Option[]>, follow?: (list: readonly Option[]) => void,
): AskedChoices<Option> {
  const list = shallowRef<readonly Option[]>([])
  const hasFailed = shallowRef(false)
  const turns = latest()
  let loading: Promise<void>

  async function load() {
    const isCurrent = turns.start()
    hasFailed.value = false
    // Whoever refused has told the user why.
    const options = await ask().catch(() => undefined)
    if (!isCurrent()) return
    if (options) list.value = options
    hasFailed.value = !options && !list.value.length
    if (options) follow?.(options)
  }
  watchEffect(() => {
    list.value = []
    loading = load()
  })
  // A form that was opened without a network fills itself in once that is back.
  watch(hasFailed, (_, __, onCleanup) => {
    if (hasFailed.value) onCleanup(onConnected(() => { loading = load() }))
  })

  return reactive({
    list,
    hasFailed,
    async ready() {
      if (!list.value.length) await busy(loading)
      if (!list.value.length) await busy(loading = load())
      return !hasFailed.value
    },
    reload() { loading = load() },
  }) as AskedChoices<Option>
}
