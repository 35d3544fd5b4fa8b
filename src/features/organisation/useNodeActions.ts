/*
 * Carries out what a user chooses for a node of the tree. A node is first made into a spot, with
 * its parent, tree type and project; `act` then opens a page, shows a dialog or sends a request
 * after a question. Dialogs share `opened`, which holds one at a time. Moving a person also relies
 * on the tree being loaded again, because their new place is read from it.
 */
import { computed, shallowRef, type Ref } from 'vue'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { p } from '@/common/p'
import { confirmLoop } from '@/common/questions'
import { save } from '@/common/saving'
import { once } from '@/common/timing'
import { headCount, orgName } from '@/components/tree/orgItem'
import { askModal, chooseAction } from '@/kit/feedback'
import { editMember, placeIn, questionOf, sheetOf, type Deed, type NodeDialog, type Spot } from './nodeActions'
import { isPost, OrgType, type OrgNode } from './orgNode'
import { canDeleteNode, findNodeById } from './OrgTreeOps'
import { ownOrganisation, type TreePlace } from './structure'
import type { useOrgTree } from './useOrgTree'

/** Does to the nodes of a tree what their entries say. */
export function useNodeActions(
  { tree, list, selected, folding, load, settled }: ReturnType<typeof useOrgTree>, place: Ref<TreePlace | undefined>,
) {
  // Needs a loaded tree. The parent is sought in the whole list, so a search can't hide it.
  const spotOf = (node: OrgNode): Spot =>
    ({ node, parent: findNodeById(list.value, node.pid), org_type: tree.value!.org_type, project_id: place.value?.projectId ?? 0 })

  /** The dialog that is open, and the node that it is about. */
  const opened = shallowRef<{ dialog: NodeDialog; spot: Spot }>()
  const close = () => { opened.value = undefined }

  const act = once(async (deed: Deed, spot: Spot) => {
    if ('open' in deed) await deed.open(spot)
    else if ('dialog' in deed) await show(deed.dialog, spot)
    else await confirmLoop(questionOf(deed, spot), is_confirm => deed.send(spot, is_confirm))
  })

  // Deleting asks through action sheets and so never fills `opened`.
  async function show(dialog: NodeDialog, spot: Spot) {
    if (dialog === 'delete') await deleteNode(spot)
    else opened.value = { dialog, spot }
  }

  async function openSheet(node: OrgNode) {
    const spot = spotOf(node)
    const deeds = sheetOf(spot)
    const texts = Object.keys(deeds)
    // The choice is an index into `texts`, whose order is that of the keys of `deeds`.
    await act(deeds[texts[await chooseAction(texts, { title: orgName(node, node.name) })]!]!, spot)
  }

  async function deleteNode({ node, org_type }: Spot) {
    if (!canDeleteNode(list.value, node.id)) return p.t('当前节点是唯一根节点，无法删除')
    const kind = isPost(node) ? '岗位' : '部门'
    const ways = [`删除${kind}及${kind}下的成员`, { name: `仅删除${kind}`, note: '成员自动改挂到上一级节点' }]
    const choice = await chooseAction(ways, { title: `删除「${node.name}」${headCount(node)}`, isGrave: true })
    // The first way, index 0, deletes the members too and sends 1; the second sends 0. The server
    // is given `originId`, not the id within the tree.
    await save(() => api.orgSelfNodeDel({ id: node.originId, org_type, delete_members: choice === 0 ? 1 : 0 }))
  }

  /** Where somebody stands in a department, as it was loaded last. */
  function placeAt(departmentId: OrgNode['id'], personId?: number) {
    const department = findNodeById(list.value, departmentId)
    // A holder is noted on the department itself, not among its children, so the department node
    // stands for them.
    if (department?.holder_id === personId) return department
    return department?.children?.find(({ isUser, originId }) => isUser && originId === personId)
  }

  // The target goes under another field name in a project's tree than in the company's.
  const move = ({ id, pid, to }: ReturnType<typeof placeIn> & { to: OrgNode['id'] }) =>
    api.orgSelfPersonMove({ id, pid, [tree.value!.org_type === OrgType.project ? 'org_project_node_id' : 'node_id']: to })

  /** Whoever is moved a second time from where they no longer stand may lose another post. */
  const moveOnce = addOnce('移动成员', {
    toSend: (node: OrgNode, department: OrgNode) => ({ ...placeIn(node), to: department.id }),
    send: move,
    under: ({ id, pid }) => `${id} ${pid}`,
    async list({ id, pid, to }) {
      await settled()
      // After a failed load there is no tree, and its empty list would look as if the person had
      // not been moved. It is loaded once more, and if that fails too, an error is thrown instead
      // of giving a false answer.
      if (!tree.value) await load()
      if (!tree.value) throw new Error('Nobody knows where people stand now')
      // Counts as moved only if the person is at the target and gone from the old place. For a
      // move from 4 to 5, still standing in 4 gives an empty list.
      return placeAt(to, id) && !placeAt(pid, id) ? [{ to }] : []
    },
    isOnly: true,
    showsEnough: true,
    // Starts from where the person was found: with `to` 5 found and a move from 4 to 6 sent, it
    // moves them from 5 to 6.
    change: ({ to: pid }, sent) => move({ ...sent, pid }),
  })

  const movePerson = once(async ({ node }: Spot, department: OrgNode) => {
    if (department.id === node.pid) return p.t('请选择要移动到的部门')
    await save(() => moveOnce(node, department))
    close()
    // Without this wait `placeAt` could search the tree from before the move.
    await settled()
    // As loaded again: the form would move the person back to where the old node says.
    const moved = placeAt(department.id, node.originId)
    if (moved && await askModal({ text: '是否要去编辑成员信息？', confirmText: '去编辑' })) await act(editMember, spotOf(moved))
  })

  async function editItems({ node, org_type }: Spot, text: string, dismiss_person_ids: number[], delete_node_ids: number[]) {
    const answer = await confirmLoop<{ kept_dept_ids?: number[] }>({ text, isGrave: true }, is_confirm => api.orgSelfNodeEditItems({
      ...ownOrganisation(),
      org_type,
      id: node.originId,
      dismiss_person_ids,
      delete_node_ids,
      is_confirm,
      ...(org_type === OrgType.project && { org_pm_project_id: node.org_pm_project_id }),
    }))
    // Without an answer the dialog stays open, with what was chosen in it.
    if (!answer) return
    if (answer.data?.kept_dept_ids?.length) p.t('部门下有人离职，相关部门已保留')
    close()
  }

  /** What was added is seen at once. */
  function showSaved() {
    // May only be called while a dialog is open.
    const { dialog, spot: { node } } = opened.value!
    // An addition at a person appears beside them, so their parent is unfolded; at any other node
    // it appears below that node. Renaming adds nothing.
    if (dialog !== 'rename') folding.unfold(node.isUser ? node.pid : node.id)
    close()
  }

  return {
    opened, close, act, openSheet, movePerson, editItems, showSaved,
    selectedSpot: computed(() => (selected.value ? spotOf(selected.value) : undefined)),
  }
}
