import { computed, shallowRef, watch, type Ref } from 'vue'
import { busy } from '@/common/busy'
import { useRecord } from '@/common/useRecord'
import { pathOf, unfold, type BuildingNode, type BuildingSource, type TreeLine } from './buildings'
import { findParts, type PartSelection } from './parts'

/** A tree of buildings, line by line; what lies in a building is asked for whenever it is opened. */
export function useBuildings({ read, listFloors }: BuildingSource, chosen: Ref<PartSelection>) {
  const { parents } = chosen.value
  const opened = shallowRef<ReadonlySet<string>>(
    new Set(parents.map((node, depth) => pathOf({ parents: parents.slice(0, depth), node, siblings: [] }))),
  )

  const withFloors = async (building: BuildingNode) =>
    (Number(building.is_children) === 1 ? { ...building, children: await listFloors(building) } : building)

  const { record: tree, hasFailed, load } = useRecord(async () => {
    const { buildings, levels } = await read()
    const isNeeded = (node: BuildingNode) =>
      opened.value.has(pathOf({ parents: [], node, siblings: buildings })) || chosen.value.parents[0]?.id === node.id
    return { levels, buildings: await Promise.all(buildings.map(node => (isNeeded(node) ? withFloors(node) : node))) }
  }, { dropsOutdated: true })

  // With a tree that was loaded again: what is chosen may have been renamed or deleted.
  watch(() => tree.value?.levels, levels => {
    const { parents, parts } = chosen.value
    if (levels && parts.length) {
      chosen.value = findParts(tree.value!.buildings, 'id', parents.map(({ id }) => id), parts.map(({ id }) => id))
    }
  })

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
    withFloors,
  }
}
