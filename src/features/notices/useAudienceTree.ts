import { computed, reactive, ref, watch } from 'vue'
import type { Named } from '@/common/answers'
import { walk } from '@/common/tree'
import { useChoices } from '@/common/useChoices'
import { useRecord } from '@/common/useRecord'
import { storedUser } from '@/features/account/userRecord'
import { OrgType, type OrgNode } from '@/features/organisation/orgNode'
import { chooseProject } from '@/features/organisation/orgRights'
import { expandPositionHolders, filterTreeExcludeUser, setTreeDisabledByUser } from '@/features/organisation/OrgTreeOps'
import { listOrgProjects, readTree } from '@/features/organisation/structure'
import { CHOSEN_PROJECT } from '@/features/organisation/useOrgPlace'
import { storage } from '@/kit/storage'
import type { AudienceGroup } from './audience'

type Start = { type?: OrgType; projectId?: number }

/** The organisations of a company and its projects, one at a time, and who is ticked in each of them. */
export function useAudienceTree(list: 'depts' | 'users', groups: readonly AudienceGroup[], start: Start) {
  const user = storedUser()
  const types: OrgType[] = Number(user?.is_engineer_specialty) === 2 ? [OrgType.company, OrgType.project] : [OrgType.project]
  const type = ref(types.find(one => one === start.type) ?? types[0]!)

  const projectId = ref(0)
  const projects = useChoices(() => listOrgProjects(true), all => {
    projectId.value ||= chooseProject(all, [start.projectId, storage.get(CHOSEN_PROJECT)])
  })
  watch(projectId, id => storage.set(CHOSEN_PROJECT, id))

  const place = computed(() => ({ type: type.value, projectId: type.value === OrgType.project ? projectId.value : 0 }))
  const { record: tree, hasFailed, load } = useRecord(async () => {
    if (place.value.type === OrgType.project && !place.value.projectId) {
      if (await projects.ready()) return []
      throw new Error('The projects have not come')
    }
    const whole = expandPositionHolders((await readTree(place.value, true)).list)
    return list === 'depts' ? filterTreeExcludeUser(whole) : setTreeDisabledByUser(whole)
  }, { query: () => place.value, reloads: 'never' })

  const keyOf = (group: Pick<AudienceGroup, 'type' | 'project_id'>) => (group.type === 'project' ? Number(group.project_id) : 0)
  /** By the project, 0 for the company. */
  const chosen = reactive(new Map(groups.map(group => [keyOf(group), { ...group }])))
  const itemsHere = () => chosen.get(place.value.projectId)?.[list] ?? []

  /** Somebody can stand at several places of a tree. */
  const nodesOf = (id: unknown) => [...walk(tree.value)].map(({ node }) => node).filter(({ originId }) => String(originId) === String(id))

  return {
    types, type, projects, projectId, tree, hasFailed, load,

    checkedKeys: computed(() => {
      const ids = new Set(itemsHere().map(({ id }) => String(id)))
      return [...walk(tree.value)].flatMap(({ node: { id, originId } }) => (ids.has(String(originId)) ? id : []))
    }),

    /** Gives all places of the tree that are ticked or not by it. */
    tick({ originId, name }: OrgNode, isTicked: boolean) {
      const others = itemsHere().filter(({ id }) => String(id) !== String(originId))
      const items: Named[] = isTicked ? [...others, { id: originId!, name }] : others
      const { projectId: project_id } = place.value
      const project = projects.list.find(({ id }) => id === project_id)
      chosen.set(project_id, project_id
        ? { type: 'project', name: project?.name || '项目', project_id, [list]: items }
        : { type: 'company', name: user?.groupname || '公司组织架构', [list]: items })
      return nodesOf(originId).map(({ id }) => id)
    },

    groups: () => [...chosen.values()].filter(group => group[list]?.length),
  }
}
