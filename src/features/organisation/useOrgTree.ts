import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { busy } from '@/common/busy'
import { latest } from '@/common/latest'
import { onHide } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { OrgType, type OrgNode } from './orgNode'
import { filterTreeExcludeUser, findNodeById, searchTreeByName } from './OrgTreeOps'
import { ownOrganisation, readTree, type TreePlace } from './structure'
import { useFolding } from './useFolding'

const keyOf = ({ type, projectId }: TreePlace) => {
  const { identities_id, template_id } = ownOrganisation()
  return [identities_id, template_id, type, ...(type === OrgType.project ? [projectId] : [])].join('_')
}

/** The tree of a place: what of it is shown and unfolded, and which node is selected. Its nodes are plain records. */
export function useOrgTree(place: Ref<TreePlace | undefined>, whenLoaded: () => unknown) {
  /** Nothing until it has come. */
  const tree = shallowRef<Awaited<ReturnType<typeof readTree>>>()
  const hasFailed = ref(false)
  const search = ref('')
  const selectedId = ref<OrgNode['id']>()
  const turns = latest()

  const key = computed(() => (place.value ? keyOf(place.value) : ''))
  const list = computed(() => tree.value?.list ?? [])
  const shown = computed(() => (search.value ? searchTreeByName(list.value, search.value) : list.value))

  let loading = Promise.resolve()
  /** After a change nobody may go on with the tree as it was before. */
  const load = (isOutdated = true) => loading = read(isOutdated)

  async function read(isOutdated: boolean) {
    if (!place.value) return
    const isCurrent = turns.start()
    hasFailed.value = false
    const isFree = tree.value !== undefined && !isOutdated
    const reading = readTree(place.value)
    const answer = await (isFree ? reading : busy(reading)).catch(() => undefined)
    if (!isCurrent() || (isFree && !answer)) return
    tree.value = answer
    hasFailed.value = !answer
    if (answer && !isFree) whenLoaded()
  }

  watch(place, (now, before) => {
    search.value = ''
    selectedId.value = undefined
    tree.value = undefined
    // Without any project there is nothing to load at first.
    if (before || now!.type === OrgType.company || now!.projectId) void load()
    else tree.value = { org_type: now!.type, list: [] }
  })

  /** For the pages that are opened from here. */
  let handedOver = tree.value
  onHide(() => {
    if (handedOver === tree.value) return
    handedOver = tree.value
    storage.set('structure_list', list.value)
    storage.set('structure_department_list', filterTreeExcludeUser(list.value))
  })

  return {
    key, tree, list, shown, search, hasFailed, load, selectedId,
    /** Once what is on its way has come. */
    settled: () => loading,
    /** As it was loaded last, with all that a search leaves out below it; nothing while a search hides the node itself. */
    selected: computed(() => (findNodeById(shown.value, selectedId.value) ? findNodeById(list.value, selectedId.value) : null)),
    folding: useFolding(key, search),
  }
}
