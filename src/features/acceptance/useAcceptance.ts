import { computed, shallowRef } from 'vue'
import type { Id } from '@/common/answers'
import { busy } from '@/common/busy'
import { useRecord } from '@/common/useRecord'
import { noParts, type PartSelection } from '@/features/project/parts'
import { showToast } from '@/kit/feedback'
import { findRemembered, partOf, readHistory, rememberedPart, type AcceptedPart, type HistoryRow } from './acceptedParts'
import { archivedIn, type Place } from './archivedBuildings'
import type { LastAcceptancePart, RememberedPart } from './scope'
import { useScope } from './useScope'

interface Settings {
  id?: Id
  /** Begins where the user has worked last. */
  remembers: boolean
  /** What nobody finds among the buildings any more is still accepted by its name. */
  keepsLost?: boolean
  restored?: (last: LastAcceptancePart) => void
  leave: () => void
}

/** Where somebody accepts, and which part of a building. */
export function useAcceptance({ id, remembers, keepsLost, restored, leave }: Settings) {
  const chosen = shallowRef(noParts)
  const part = shallowRef<AcceptedPart>()

  const scope = useScope({
    id,
    leavesRegion: !remembers,
    leave,
    restore: remembers
      ? async (last, { ID: project_id }, { id: province_id }) => {
        await recall({ project_id, province_id }, last.inspection_part_name ?? '', last)
        restored?.(last)
      }
      : undefined,
  })

  const { record: history, isOutdated, load: loadHistory } = useRecord(
    async () => scope.place && readHistory(scope.place), { query: () => scope.place },
  )
  /** One that didn't come is asked for again: without it accepted parts look as if nobody had accepted them. */
  async function hasHistory() {
    if (isOutdated.value) await busy(loadHistory())
    return !isOutdated.value
  }

  async function recall(place: Place, name: string, remembered: RememberedPart) {
    const found = await findRemembered(archivedIn(place), remembered)
    const earlier = rememberedPart(name, remembered)
    chosen.value = found
    if (found.parts.length) part.value = { ...earlier, ids: found.parts.map(({ id }) => id) }
    else part.value = keepsLost && earlier.ids.length ? earlier : undefined
  }

  function choose(now: PartSelection) {
    chosen.value = now
    if (!now.parts.length) part.value = undefined
  }

  return {
    scope,
    part,
    history: computed(() => history.value?.rows ?? []),
    hasHistory,
    accepted: computed(() => history.value?.accepted ?? []),
    /** What is ticked becomes the part only when it is confirmed; without ticks there is none. */
    chosen: computed({ get: () => chosen.value, set: choose }),
    confirm() { part.value = chosen.value.parts.length ? partOf(chosen.value) : undefined },
    clear: () => choose(noParts),
    async goBackTo(row: HistoryRow) {
      await busy(recall(scope.place!, row.part_name || row.name, row))
      if (!part.value) showToast('该部位已不存在')
    },
  }
}
