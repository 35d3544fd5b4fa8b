import { computed, shallowRef } from 'vue'
import { useForm } from '@/common/useRecord'
import type { TreeKey } from '@/components/tree/treeNode'
import { readPeople, readTrees, type NodePeople } from './nodePeople'
import { TryApproverType } from './template'
import { findNodesByIdList, findSingleNodeById, getNodeIdsByOriginIdList } from './util'

/** Who is chosen for a node. Changing one's mind about the type loses nothing of what was chosen for another. */
export function useNodePeople(node: NodePeople) {
  const trees = shallowRef<Awaited<ReturnType<typeof readTrees>>>()
  const { form, hasFailed, load } = useForm(async () => {
    const [offered, { id, approver_type, u_list }] = await Promise.all([readTrees(node.template), readPeople(node)])
    trees.value = offered
    const type = Number(approver_type) || TryApproverType.none
    const ids = (u_list ?? []).map(({ id }) => id)
    return {
      list: id,
      type,
      memberKeys: type === TryApproverType.members ? getNodeIdsByOriginIdList(offered.members, ids) : [] as TreeKey[],
      positionKey: (type === TryApproverType.position ? ids[0] : undefined) as TreeKey | undefined,
    }
  })

  return {
    form, trees, hasFailed, load,
    members: computed(() => findNodesByIdList(trees.value?.members ?? [], form.value?.memberKeys ?? [])),
    position: computed(() => findSingleNodeById(trees.value?.positions ?? [], form.value?.positionKey)),
  }
}
