import { computed, ref } from 'vue'
import { listOf, settingsOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { askThen } from '@/common/questions'
import { glance } from '@/common/request'
import { save } from '@/common/saving'
import { useRecord } from '@/common/useRecord'
import { ownOrganisation } from '@/features/organisation/structure'
import { askModal } from '@/kit/feedback'
import { storage } from '@/kit/storage'
import { storedDepartments } from './departments'
import { emptySteps, textOf } from './cards'
import type { ApprovalSettingsItem, SettingsOwner } from './menu'
import type { TemplateKind, TemplatePlace, TryFlowTemplateNode } from './template'
import { getNodeById, treeToTwoDimensional } from './util'

export async function readTemplate(wanted: TemplatePlace & TemplateKind) {
  const query = { ...wanted, org_identities_id: storage.get<number>('org_identities_id') ?? 0 }
  const [process, state] = await Promise.all([
    api.orgTempFirmProcess<TryFlowTemplateNode[]>(query),
    api.orgTempFirmProcessStatus<{ status: number }>(query),
  ])
  return { columns: treeToTwoDimensional(listOf(process)), isChanged: Number(settingsOf(state).status) === 2 }
}

/** What a department without flows of its own can do about it, and one with them. */
const departmentFlow = {
  begin: { text: '生成流程', type: 'primary', question: { text: '确定要为当前部门生成自定义流程吗？' }, send: api.orgTempFirmInitial },
  end: { text: '删除流程', type: 'default', question: { text: '确定要删除该部门的自定义流程吗？', isGrave: true }, send: api.orgTempFirmDestroy },
} as const

/** The flow of one type of request, for the staff and the department that are chosen. */
export function useTemplate({ type, list, category, project_id }: ApprovalSettingsItem & SettingsOwner) {
  const tab = ref(0)
  const kind = computed<TemplateKind>(() => ({ type, staff_type: list[tab.value]?.staff_type }))
  const departmentId = ref<Id>(0)
  const place = computed<TemplatePlace>(() => ({
    category, division_id: departmentId.value, identities_id: ownOrganisation().identities_id, project_id: project_id || 0,
  }))

  const { record: template, hasFailed, load } = useRecord(
    () => readTemplate({ ...kind.value, ...place.value }),
    { dropsOutdated: true, query: () => [kind.value.staff_type, departmentId.value] },
  )

  /** Sends a change, and shows what has become of the flow. */
  const change = (send: () => Promise<unknown>, said = '操作成功') => save(send, said)

  const columns = computed(() => template.value?.columns ?? [])
  /** A colleague may have changed the flow since: it shows then, and nobody publishes what they haven't seen. */
  async function mustBeSeen() {
    const now = await glance(() => readTemplate({ ...kind.value, ...place.value }))
    if (!now || textOf(now.columns) === textOf(columns.value)) return
    void askModal({ title: '流程已被修改', text: '请核对后再发布', confirmText: '知道了', cancelText: null })
    throw new Error('The flow is another one by now')
  }
  const publish = () => change(async () => {
    await mustBeSeen()
    await api.orgTryFlowSubmit({ try_flowid: columns.value.map(([head]) => head!.try_flowid) })
  }, '发布成功')
  const ownFlow = computed(() =>
    template.value && Number(departmentId.value) ? departmentFlow[columns.value.length ? 'end' : 'begin'] : undefined)

  return {
    tab, kind, departmentId, place, template, columns, hasFailed, load, change,

    async publish() {
      const empty = emptySteps(columns.value).join('、')
      if (!empty) return publish()
      const text = `${empty}还没有审批人，发布后这类申请将无法提交。`
      await askThen({ title: '有节点未设置审批人', text, confirmText: '仍要发布', isGrave: true }, publish)
    },

    ownFlow,
    changeOwnFlow({ question, send }: NonNullable<typeof ownFlow.value>) {
      const title = getNodeById(storedDepartments(), departmentId.value)?.name
      return askThen({ title, ...question }, () => change(() => send(place.value)))
    },
  }
}
