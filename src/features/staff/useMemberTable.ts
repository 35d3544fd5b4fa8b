import { ref, watch } from 'vue'
import { p } from '@/common/p'
import { confirmLoop } from '@/common/questions'
import { once } from '@/common/timing'
import { useRecord } from '@/common/useRecord'
import { dismissMember, dismissMembers, listMembers, type MemberTableRow } from './memberTable'

/** The members of the organisation, whom of them the user has ticked, and their dismissal. */
export function useMemberTable() {
  const keyword = ref('')
  const { record: members, hasFailed, load } = useRecord(() => listMembers(keyword.value), { query: () => keyword.value })

  const ticked = ref(new Set<number>())
  watch(keyword, () => ticked.value.clear())

  function turn({ id, is_del }: MemberTableRow) {
    if (!is_del && !ticked.value.delete(id)) ticked.value.add(id)
  }

  const dismiss = once(async (member: MemberTableRow) => {
    const question = { text: `确定要解雇 ${member.name} 吗？`, isGrave: true }
    await confirmLoop(question, is_confirm => dismissMember(member, is_confirm))
  })

  const dismissTicked = once(async () => {
    const chosen = members.value?.filter(({ id, is_del }) => !is_del && ticked.value.has(id)) ?? []
    if (!chosen.length) return p.t('请至少选择一名员工进行批量解雇')
    const names = chosen.map(({ name }) => name).join('、')
    const question = { text: `确定要解雇选中的 ${chosen.length} 名员工吗？\n${names}`, isGrave: true }
    await confirmLoop(question, is_confirm => dismissMembers(chosen, is_confirm))
  })

  return { keyword, members, hasFailed, load, ticked, turn, dismiss, dismissTicked }
}
