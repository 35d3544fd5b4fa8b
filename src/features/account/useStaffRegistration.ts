import { computed, reactive, shallowReactive, watch } from 'vue'
import { api } from '@/common/api'
import { latest } from '@/common/latest'
import { p } from '@/common/p'
import type { Answer } from '@/common/request'
import { hideOverlay } from '@/kit/feedback'
import { findNodeById, mapOptionList, type Option, type TreeOption } from './FormRuleHelpers'
import { BIND_ID_FIELD, BIND_SELECT_TIP, COMPANY_TYPE_CONTRACTOR, ORG_FORM_FIELDS, type BindType } from './RegistrationOrgTypes'

type Id = number | ''

interface Company extends Option {
  company_type?: number | string
}

const emptyLists = () => ({
  organisations: [] as Company[],
  projects: [] as Option[],
  departments: [] as TreeOption[],
  positions: [] as Option[],
})

/**
 * Where an employee belongs: kind, organisation, project, department, position. A change at one link clears every link
 * below it and loads their lists anew.
 */
export function useStaffRegistration() {
  const model = reactive({
    type: 1 as BindType,
    enterprise_id: '' as Id,
    department_id: '' as Id,
    workgroup_id: '' as Id,
    team_id: '' as Id,
    custom_id: '' as Id,
    project_id: '' as Id,
    bumenID: '' as Id,
    position_id: '' as Id,
  })
  const lists = shallowReactive(emptyLists())

  const organisationField = computed(() => ORG_FORM_FIELDS.find(({ type }) => type === model.type)!)
  const currentBindId = computed(() => model[BIND_ID_FIELD[model.type]])
  const isCompany = computed(() => model.type === 1)
  const isProjectRequired = computed(() => {
    const company = lists.organisations.find(({ id }) => id === currentBindId.value)
    return !isCompany.value || Number(company?.company_type) === COMPANY_TYPE_CONTRACTOR
  })
  const checkedBumenName = computed(() => findNodeById(lists.departments, model.bumenID)?.name ?? '')

  /** Loads one list; an answer for a choice that has changed since is dropped. */
  function loader<T>(apply: (data: T | undefined) => void) {
    const turns = latest()
    return async (call?: Promise<Answer<T>>) => {
      const isCurrent = turns.start()
      apply(undefined)
      if (!call) return
      p.l()
      const { data } = await call
      if (!isCurrent()) return
      hideOverlay()
      apply(data)
    }
  }
  const fetchIdentityList = loader<Company[]>(data => { lists.organisations = mapOptionList(data, ['company_type']) })
  const fetchProjectList = loader<Option[]>(data => { lists.projects = mapOptionList(data) })
  const fetchDepartmentList = loader<TreeOption[]>(data => { lists.departments = data ?? [] })
  const fetchPositionList = loader<Option[]>(data => { lists.positions = mapOptionList(data) })

  watch(() => model.type, type => void fetchIdentityList(api.groupIndex({ type })), { immediate: true })

  // The type counts as a change too: going back to a kind whose organisation is still chosen loads its projects again.
  watch([() => model.type, currentBindId], ([, id]) => {
    model.project_id = ''
    void fetchProjectList(id ? api.projectProject({ id }) : undefined)
  })

  watch([() => model.type, currentBindId, () => model.project_id, isProjectRequired], () => {
    model.bumenID = ''
    void fetchDepartmentList(departmentCall())
  })

  function departmentCall() {
    if (!isCompany.value || !currentBindId.value) return
    if (model.project_id) return api.projectStructure<TreeOption[]>({ id: model.project_id })
    if (!isProjectRequired.value) return api.groupDepartment<TreeOption[]>({ id: currentBindId.value })
  }

  watch([() => model.type, currentBindId, () => model.bumenID], () => {
    model.position_id = ''
    void fetchPositionList(positionCall())
  })

  function positionCall() {
    const { type, bumenID: id, project_id } = model
    if (type === 2 && currentBindId.value) return api.v2AppUserAsyncPosition<Option[]>()
    if (type !== 1 || !id) return
    return project_id ? api.projectPosition<Option[]>({ id, project_id }) : api.groupPosition<Option[]>({ id })
  }

  const tip = (text: string) => p.t(text, 'none', 1000)
  const refuse = (text: string) => {
    tip(text)
    return false
  }

  return {
    model, lists, organisationField, currentBindId, isCompany, isProjectRequired, checkedBumenName,
    beforeOpenProject: () => Boolean(currentBindId.value) || refuse(BIND_SELECT_TIP[model.type]),
    beforeOpenZhiwei: () => !isCompany.value || Boolean(model.bumenID) || refuse('请先选择所在部门'),
    canOpenBumenSelect() {
      if (!currentBindId.value) return refuse('请先选择企业')
      return !isProjectRequired.value || Boolean(model.project_id) || refuse('请先选择项目')
    },
    buildRegisterParams: () => ({
      is_new: 1,
      register_type: 'employee',
      bind_type: model.type,
      bind_id: currentBindId.value,
      ...(model.project_id && { project_id: model.project_id }),
      ...(isCompany.value && { department_id: model.bumenID }),
      ...(model.type <= 2 && { position_id: model.position_id }),
    }),
  }
}
