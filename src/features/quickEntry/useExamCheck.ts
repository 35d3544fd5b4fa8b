import { shallowRef, watch, type Ref } from 'vue'
import { isSet, settingsOf, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { latest } from '@/common/latest'
import { log } from '@/kit/log'

interface Wanted {
  companyId: number
  projectId: number
  workTypes: readonly string[]
  nodeIds: readonly number[]
  /** Where the leader stands. */
  anchorId: number
}

/** Trades for which nobody has set an entry exam yet: the form only tells so. Between two visits somebody may have. */
export function useExamCheck(wanted: Ref<Wanted>, visits: Ref<number>) {
  const missing = shallowRef<string[]>([])
  const turns = latest()

  watch([() => JSON.stringify({ ...wanted.value, workTypes: [...wanted.value.workTypes].sort() }), visits], async () => {
    const isCurrent = turns.start()
    const { companyId, projectId, workTypes, nodeIds, anchorId } = wanted.value
    if (projectId <= 0 || !workTypes.length) {
      missing.value = []
      return
    }
    interface Answer { is_team_scope?: Numeric; missing?: string[] | null }
    const { is_team_scope, missing: types } = await api.quickEntryExamCheck<Answer>({
      project_id: projectId,
      work_types: JSON.stringify(workTypes),
      node_ids: JSON.stringify(nodeIds),
      a_node_id: anchorId,
      company_id: companyId,
    }, { isSilent: true }).then(settingsOf, (error): Partial<Answer> => {
      log.error('[quickEntry] exam-check 处理失败', error)
      return {}
    })
    if (isCurrent()) missing.value = isSet(is_team_scope) ? types ?? [] : []
  }, { immediate: true })

  return missing
}
