import { computed, reactive, shallowRef } from 'vue'
import type { Id } from '@/common/answers'
import { useChoices } from '@/common/useChoices'
import { useRecord } from '@/common/useRecord'
import { askModal, showToast } from '@/kit/feedback'
import { openPage } from '@/kit/pages'
import { listOpenProjects, listRegions, placeOf, readLastPart, type LastAcceptancePart, type OpenProject, type Region } from './scope'

interface Settings {
  /** The only project that the page is about. */
  id?: Id
  /** The user chooses the region, though there may be only one. */
  leavesRegion?: boolean
  /** Goes on where the user has worked last. */
  restore?: (last: LastAcceptancePart, project: OpenProject, region: Region) => unknown
  /** What was chosen in another project or region. */
  leave?: (what: 'project' | 'region') => void
}

/** The project on which somebody works, and the region where its buildings are archived. */
export function useScope({ id, leavesRegion, restore, leave }: Settings) {
  const project = shallowRef<OpenProject>()
  const region = shallowRef<Region>()

  async function begin(projects: readonly OpenProject[], last: LastAcceptancePart) {
    const wanted = Number(id || last.proid)
    const found = projects.find(({ ID }) => ID === wanted)
    if (id && !found) showToast('请先进行类型/地区归档')
    if (found && Number(last.proid) === wanted && last.province_id) {
      const lastRegion = { id: Number(last.province_id), name: last.region ?? '' }
      await restore!(last, found, lastRegion)
      region.value = lastRegion
    }
    project.value = found
  }

  const { record: projects, hasFailed, load } = useRecord(async () => {
    const isBeginning = !project.value
    const [rows, last] = await Promise.all([listOpenProjects(), isBeginning && restore ? readLastPart(id) : {}])
    if (isBeginning) await begin(rows, last)
    return rows
  })

  const projectId = computed(() => project.value?.ID)
  const regions = useChoices(async () => (projectId.value ? listRegions(projectId.value) : []), list => {
    if (!leavesRegion) region.value ??= list[0]
  })

  async function takeProject(chosen: OpenProject) {
    if (chosen.ID === projectId.value) return
    if (Number(chosen.is_accept ?? 1) === 0) {
      const { ID: id, Name: title } = chosen
      const wantsTo = await askModal({ text: '该项目未进行类型/地区归档', confirmText: '前往配置' })
      if (wantsTo) await openPage('/pages/building/building2', { id, title, approval: 1 })
      return
    }
    region.value = undefined
    project.value = chosen
    leave?.('project')
  }

  function takeRegion(chosen: Region) {
    if (chosen.id === region.value?.id) return
    region.value = chosen
    leave?.('region')
  }

  return reactive({
    isLocked: Boolean(id),
    projects,
    hasFailed,
    load,
    project,
    region,
    regions,
    place: computed(() => placeOf(project.value, region.value)),
    takeProject,
    takeRegion,
  })
}

export type Scope = ReturnType<typeof useScope>
