import { computed, reactive, ref, watch } from 'vue'
import { useRecord } from '@/common/useRecord'
import { onShow } from '@/kit/pages'
import { useScreenOn } from '@/kit/screen'
import {
  keepLastForm, mayGenerate, mayManageTemplates, readContext, readLastForm, type EmploymentTemplate, type QuickEntryLastForm,
} from './context'
import { buildPayload, effectivePositionName, qrDisplayName } from './entryCode'
import { useEntryCode } from './useEntryCode'
import { useExamCheck } from './useExamCheck'
import { useTargets } from './useTargets'
import { useWorkTypes } from './useWorkTypes'
import { previewWorkTypeNames, templateNames } from './workTypes'

const usualPositions = ['队长', '班长', '组长', '工人', '自定义']
const BLOCKED = '当前身份为工人，无下级岗位，不能生成入职二维码'

/** The quick entry page: its choices, and the code that follows from them. */
export function useQuickEntry(givenCompany: number) {
  /** Templates come and go in it, and their trades change. */
  const { record: context, hasFailed, load } = useRecord(async () => reactive(await readContext(givenCompany)), { reloads: 'never' })
  const form = reactive<QuickEntryLastForm>({
    projectId: -1, specialtyId: 0, positionName: '工人', customPosition: '', wage: '', wageEditable: true,
  })

  const companyId = computed(() => context.value?.companyId ?? givenCompany)
  const project = computed(() => context.value?.projects.find(({ project_id }) => project_id === form.projectId))
  const templates = computed(() => project.value?.specialties ?? [])
  const template = computed(() => templates.value.find(({ id }) => id === form.specialtyId))
  const leader = computed(() => project.value?.leader)
  const canGenerate = computed(() => mayGenerate(leader.value))
  const hint = computed(() => leader.value?.hint || BLOCKED)

  const visits = ref(0)
  onShow(() => { visits.value++ })
  useScreenOn()

  const workTypes = useWorkTypes(companyId, project, template)
  const position = computed(() => effectivePositionName(form))
  const names = computed(() => previewWorkTypeNames(template.value, workTypes.chosen.value))
  const targets = useTargets(computed(() => ({
    companyId: companyId.value,
    project: project.value,
    templateId: form.specialtyId,
    position: position.value,
    workTypes: names.value,
    workType: templateNames(template.value, workTypes.chosen.value)[0] ?? '',
  })), visits)
  const missingExams = useExamCheck(computed(() => ({
    companyId: companyId.value,
    projectId: targets.isCompany.value ? 0 : Number(targets.preview.value.project_id) || 0,
    workTypes: names.value,
    nodeIds: targets.nodeIds.value,
    anchorId: leader.value?.org_project_node_id ?? 0,
  })), visits)

  const positions = computed(() => {
    if (project.value?.project_id === 0) return targets.positions.value
    return leader.value?.position_options?.length ? leader.value.position_options : usualPositions
  })

  /** What the code says; or why there can be none. */
  const payload = computed(() => {
    if (project.value && !canGenerate.value) return hint.value
    const payload = buildPayload({
      companyId: companyId.value,
      project: project.value,
      template: template.value,
      form,
      workTypes: workTypes.chosen.value,
      nodes: targets.nodes.value,
      picks: targets.picks.value,
    })
    // Its workers would join no team.
    return typeof payload !== 'string' && targets.hasFailed.value ? '入职班组加载失败，请先点击重试' : payload
  })
  const order = computed(() => ({
    name: qrDisplayName(project.value?.project_name ?? '', position.value), payload: payload.value, trades: names.value,
  }))
  const isSettled = computed(() => !targets.isAsking.value && !workTypes.isEntering.value)

  /** The company's own positions come later, and then only a tap changes what was chosen. */
  function keepPosition() {
    if (!positions.value.includes(form.positionName)) form.positionName = positions.value[0] ?? '工人'
  }
  const chooseTemplate = (id?: number) => {
    form.specialtyId = (templates.value.find(template => template.id === id) ?? templates.value[0])?.id ?? 0
  }

  watch(() => context.value?.projects, projects => {
    if (!projects?.length) return
    const { positionName, ...last } = readLastForm(companyId.value)
    const { project_id: projectId } = projects.find(({ project_id }) => project_id === last.projectId) ?? projects[0]!
    Object.assign(form, last, { projectId })
    chooseTemplate(last.specialtyId)
    if (positions.value.includes(positionName)) form.positionName = positionName
    keepPosition()
  })
  watch(form, () => { if (project.value) keepLastForm(companyId.value, { ...form }) })

  return {
    context, hasFailed, form, companyId, project, templates, template, leader, canGenerate, hint, positions, workTypes, targets,
    missingExams,
    canManage: computed(() => mayManageTemplates(leader.value)),
    code: useEntryCode(order, isSettled, visits),

    reload() {
      context.value = undefined
      return load()
    },
    chooseProject(id: number) {
      // Whoever taps the same one again keeps the template.
      if (id === form.projectId) return
      form.projectId = id
      chooseTemplate()
      keepPosition()
    },
    /** One that the project has got from elsewhere, or had already. */
    addTemplate(added: EmploymentTemplate) {
      if (!templates.value.some(({ id }) => id === added.id)) project.value!.specialties.push(added)
      chooseTemplate(added.id)
    },
    removeTemplate(id: number) {
      project.value!.specialties = templates.value.filter(template => template.id !== id)
      if (form.specialtyId === id) chooseTemplate()
    },
  }
}
