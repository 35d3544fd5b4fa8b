import { shallowRef } from 'vue'
import type { Id } from '@/common/answers'
import { merge } from '@/common/merge'
import { save } from '@/common/saving'
import { shared } from '@/common/timing'
import { useRecord } from '@/common/useRecord'
import type { OrgNode } from '@/features/organisation/orgNode'
import { personId } from '@/features/organisation/people'
import { askModal } from '@/kit/feedback'
import {
  addLegal, assignProjects, deleteLegal, listPeople, makeDefault, readLegals, type CompanyLegal, type LegalOverview,
} from './legalPersons'

/** The company's legal persons, their changes, and the people from whom others are picked. */
export function useLegals() {
  const { record: overview, hasFailed, load } = useRecord(readLegals)

  async function change(send: () => Promise<Partial<LegalOverview>>, said: string) {
    const changed = await save(send, said, '提交中...')
    overview.value = { ...overview.value!, ...changed }
  }

  /** Nothing while they are on their way; asked for once, or again when nobody came. */
  const people = shallowRef<OrgNode[]>()
  const askPeople = shared(listPeople)

  async function loadPeople() {
    if (people.value?.length) return
    people.value = undefined
    people.value = await askPeople()
  }

  return {
    overview, hasFailed, load, people, loadPeople,

    async add(person: OrgNode) {
      if (personId(person) > 0) await change(() => addLegal(personId(person)), `已添加：${person.name}`)
    },
    makeDefault: (legal: CompanyLegal) => change(() => makeDefault(legal), '已设为默认法人'),
    assign: (legal: CompanyLegal, mine: readonly Id[]) => change(async () => {
      const now = (await readLegals()).legals.find(({ id }) => id === legal.id)?.project_ids ?? []
      return assignProjects(legal, merge({ began: legal.project_ids, mine, now }).merged)
    }, '指定成功'),
    async remove(legal: CompanyLegal) {
      const text = `确认删除「${legal.name}」？其已指定的项目将一并取消。`
      if (await askModal({ title: '删除企业法人', text, isGrave: true })) await change(() => deleteLegal(legal), '已删除')
    },
  }
}
