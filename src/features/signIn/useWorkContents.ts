import { computed, reactive, ref, watch } from 'vue'
import type { Id } from '@/common/answers'
import { useRecord } from '@/common/useRecord'
import { storage } from '@/kit/storage'
import { listWorkContents } from './workContents'

export type WorkContents = ReturnType<typeof useWorkContents>

/** What a form's user works on: what they said the last time, unless the form comes with a choice. */
export function useWorkContents(key: 'signTypeid' | 'patchMainid', stored?: number[]) {
  const { record: types, hasFailed, load } = useRecord(listWorkContents)
  const chosen = ref<number[]>([])

  watch(types, (offered, before) => {
    const last = before ? chosen.value : stored ?? (storage.get<Id[]>(key) ?? []).map(Number)
    // What has been deleted since couldn't be unticked.
    chosen.value = last.filter(id => offered!.some(({ ID }) => ID === id))
  })

  return reactive({
    types,
    hasFailed,
    load,
    chosen,
    /** In the order of the list. */
    chosenTypes: computed(() => (types.value ?? []).filter(({ ID }) => chosen.value.includes(ID))),
    remember: () => storage.set(key, [...chosen.value]),
  })
}
