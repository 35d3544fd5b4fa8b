/*
 * Works out which organisation tree is shown and what the user may do there. Projects are listed
 * first, then the rights are asked for the chosen one; the rights decide which trees are visible,
 * and from these come `type` and `place`. A later change of project asks for the rights again.
 * Loading starts as soon as the function is called, and `start` repeats it.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { busy } from '@/common/busy'
import { latest } from '@/common/latest'
import { storedUser } from '@/features/account/userRecord'
import { storage } from '@/kit/storage'
import { OrgType } from './orgNode'
import { chooseProject, mayEdit, visibleTrees, type OrgRights } from './orgRights'
import { askRights, listOrgProjects, type OrgProject, type TreePlace } from './structure'

/** The project whose tree was looked at last. */
export const CHOSEN_PROJECT = 'project_structure_id'

/** Which tree the user looks at, the company's or a project's, and what they may do there. */
export function useOrgPlace(wantedProject: number) {
  const user = storedUser()
  const projects = shallowRef<OrgProject[]>([])
  const projectId = ref(0)
  const rights = shallowRef<OrgRights>()
  /** What there is to look at, or may be done there, isn't known. */
  const hasFailed = ref(false)
  const turns = latest()

  const types = computed(() => (rights.value ? visibleTrees(rights.value, user) : []))
  const chosenType = ref<OrgType>()
  const type = computed<OrgType | undefined>({
    // A choice that the rights no longer allow is passed over: the last visible tree is taken if a
    // project was wanted, otherwise the first.
    get: () => (types.value.includes(chosenType.value!) ? chosenType.value : wantedProject ? types.value.at(-1) : types.value[0]),
    set: chosen => { chosenType.value = chosen },
  })
  // Hands back the earlier object while nothing has changed, since a new one would set off
  // watchers, and `useOrgTree` empties its tree then. For the company the project counts as 0, so
  // changing the project leaves its place alone.
  const place = computed<TreePlace | undefined>(before => {
    if (!type.value) return undefined
    const now = { type: type.value, projectId: type.value === OrgType.project ? projectId.value : 0 }
    return before?.type === now.type && before.projectId === now.projectId ? before : now
  })

  async function loadRights() {
    // When projects are changed quickly, only the latest request may set the rights or the
    // failure.
    const isCurrent = turns.start()
    hasFailed.value = false
    try {
      const answer = await askRights(projectId.value || wantedProject, rights.value)
      if (isCurrent()) rights.value = answer
    } catch {
      if (isCurrent()) hasFailed.value = true
    }
  }

  async function loadProjects(wanted: unknown) {
    projects.value = await listOrgProjects()
    projectId.value = chooseProject(projects.value, [wanted, user?.project_id, storage.get(CHOSEN_PROJECT)])
  }

  watch(projectId, id => {
    storage.set(CHOSEN_PROJECT, id)
    // Before the first rights have come, `load` asks for them itself.
    if (rights.value) void loadRights()
  })

  async function load() {
    hasFailed.value = false
    try {
      // Once rights are there, starting again asks only for them and keeps the chosen project.
      if (!rights.value) await loadProjects(wantedProject)
    } catch {
      hasFailed.value = true
      return
    }
    await loadRights()
  }
  const start = () => busy(load())
  void start()

  return {
    hasFailed, start, place, type, types, projects, projectId, rights, loadProjects,
    canEdit: computed(() => mayEdit(type.value, rights.value, user)),
  }
}
