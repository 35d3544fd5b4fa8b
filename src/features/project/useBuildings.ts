import { computed, ref, shallowReactive, watch } from 'vue'
import { busy } from '@/common/busy'
import { useRecord } from '@/common/useRecord'
import type { BuildingNode, BuildingSource } from './buildings'

/** A tree of buildings; what lies in one is asked for whenever it is opened. */
export function useBuildings({ read, listFloors }: BuildingSource) {
  /** Ids of the opened buildings. */
  const opened = ref<number[]>([])
  const floors = shallowReactive(new Map<number, BuildingNode[]>())
  const keepFloors = async (building: BuildingNode) => { floors.set(building.id, await listFloors(building)) }

  const { record, hasFailed, load } = useRecord(async () => {
    const answer = await read()
    await Promise.all(answer.buildings.filter(({ id }) => opened.value.includes(id)).map(keepFloors))
    return answer
  }, { dropsOutdated: true })

  const tree = computed(() => record.value && {
    ...record.value,
    buildings: record.value.buildings.map(building => ({ ...building, children: floors.get(building.id) ?? building.children })),
  })

  async function showFloors(building: BuildingNode) {
    try {
      await busy(keepFloors(building))
    } catch {
      // Open, it would look as if there were nothing in it.
      if (!floors.has(building.id)) opened.value = opened.value.filter(id => id !== building.id)
    }
  }

  watch(opened, (now, before) => {
    for (const building of tree.value?.buildings ?? []) {
      const { id, is_children } = building
      if (now.includes(id) && !before.includes(id) && Number(is_children) === 1) void showFloors(building)
    }
  })

  return { tree, opened, hasFailed, load }
}
