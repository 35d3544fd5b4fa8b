import { computed, reactive, shallowRef } from 'vue'
import { givenNumber, type Id } from '@/common/answers'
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
  leave?: () => void
}

const isArchived = ({ is_accept }: OpenProject) => givenNumber(is_accept) !== 0

async function offerArchiving({ ID: id, Name: title }: OpenProject) {
  const wantsTo = await askModal({ text: '该项目未进行类型/地区归档', confirmText: '前往配置' })
  if (wantsTo) await openPage('/pages/building/building2', { id, title, approval: 1 })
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
    if (id && found && !isArchived(found)) void offerArchiving(found)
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
    if (!isArchived(chosen)) return offerArchiving(chosen)
    region.value = undefined
    project.value = chosen
    leave?.()
  }

  /** Says what has to come first. */
  function mayChooseRegion() {
    const current = projects.value?.find(({ ID }) => ID === projectId.value)
    if (!current) showToast('请选择项目名称')
    else if (isArchived(current)) return true
    else void offerArchiving(current)
    return false
  }

  function takeRegion(chosen: Region) {
    if (chosen.id === region.value?.id) return
    region.value = chosen
    leave?.()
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
    mayChooseRegion,
    takeRegion,
  })
}

export type Scope = ReturnType<typeof useScope>
