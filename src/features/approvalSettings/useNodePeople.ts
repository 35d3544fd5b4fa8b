import { computed, ref } from 'vue'
import { useRecord } from '@/common/useRecord'
import type { TreeKey } from '@/components/tree/treeNode'
import { readTrees, type NodePeople } from './nodePeople'
import { TryApproverType } from './template'
import { findNodesByIdList, findSingleNodeById, getNodeIdsByOriginIdList } from './util'

/** Who is chosen for a node. Changing one's mind about the type loses nothing of what was chosen for another. */
export function useNodePeople(node: NodePeople) {
  const type = ref(Number(node.approver_type) || TryApproverType.none)
  const memberKeys = ref<TreeKey[]>([])
  const positionKey = ref<TreeKey>()

  const { record: trees, hasFailed, load } = useRecord(async () => {
    const trees = await readTrees(node.template)
    const ids = (node.staff_list?.u_list ?? []).map(({ id }) => id)
    if (type.value === TryApproverType.members) memberKeys.value = getNodeIdsByOriginIdList(trees.members, ids)
    if (type.value === TryApproverType.position) positionKey.value = ids[0]
    return trees
  }, { reloads: 'never' })

  return {
    type, memberKeys, positionKey, trees, hasFailed, load,
    members: computed(() => findNodesByIdList(trees.value?.members ?? [], memberKeys.value)),
    position: computed(() => findSingleNodeById(trees.value?.positions ?? [], positionKey.value)),
  }
}
