import { computed, shallowRef } from 'vue'
import { busy } from '@/common/busy'
import { useRecord } from '@/common/useRecord'
import { pathOf, unfold, type BuildingNode, type BuildingSource, type TreeLine } from './buildings'

/** A tree of buildings, line by line; what lies in a building is asked for whenever it is opened. */
export function useBuildings({ read, listFloors }: BuildingSource) {
  const opened = shallowRef<ReadonlySet<string>>(new Set())

  const withFloors = async (building: BuildingNode) =>
    (Number(building.is_children) === 1 ? { ...building, children: await listFloors(building) } : building)

  const { record: tree, hasFailed, load } = useRecord(async () => {
    const { buildings, levels } = await read()
    const isOpen = (node: BuildingNode) => opened.value.has(pathOf({ parents: [], node, siblings: buildings }))
    return { levels, buildings: await Promise.all(buildings.map(node => (isOpen(node) ? withFloors(node) : node))) }
  }, { dropsOutdated: true })

  async function toggle(line: TreeLine) {
    const path = pathOf(line)
    if (!opened.value.has(path) && !line.parents.length) {
      const building = await busy(withFloors(line.node!))
      const { levels, buildings } = tree.value!
      tree.value = { levels, buildings: buildings.map(other => (other.id === building.id ? building : other)) }
    }
    const now = new Set(opened.value)
    if (!now.delete(path)) now.add(path)
    opened.value = now
  }

  return {
    tree,
    hasFailed,
    load,
    lines: computed(() => tree.value && unfold(tree.value.buildings, tree.value.levels, opened.value)),
    isOpen: (line: TreeLine) => opened.value.has(pathOf(line)),
    toggle,
  }
}
