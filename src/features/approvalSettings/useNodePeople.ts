import { computed, shallowRef } from 'vue'
import { useForm } from '@/common/useRecord'
import type { TreeKey } from '@/components/tree/treeNode'
import { readPeople, readTrees, type NodePeople } from './nodePeople'
import { TryApproverType } from './template'
import { findNodesByIdList, findSingleNodeById, getNodeIdsByOriginIdList } from './util'

export const approverTypes = [
  { name: TryApproverType.standard, title: '系统默认' },
  { name: TryApproverType.members, title: '指定成员' },
  { name: TryApproverType.position, title: '职位(单选)' },
]

/** Who is chosen for a node. Changing one's mind about the type loses nothing of what was chosen for another. */
export function useNodePeople(node: NodePeople) {
  const trees = shallowRef<Awaited<ReturnType<typeof readTrees>>>()
  const { form, hasFailed, load, nameField } = useForm(async () => {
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

  nameField({
    label: () => '类型',
    value: () => form.value?.type,
    textOf: type => approverTypes.find(({ name }) => name === type)?.title ?? '',
  })
  nameField({
    label: () => '职位',
    value: () => form.value?.positionKey,
    textOf: key => findSingleNodeById(trees.value?.positions ?? [], key as TreeKey)?.name ?? '',
  })

  return {
    form, trees, hasFailed, load,
    members: computed(() => findNodesByIdList(trees.value?.members ?? [], form.value?.memberKeys ?? [])),
    position: computed(() => findSingleNodeById(trees.value?.positions ?? [], form.value?.positionKey)),
  }
}
