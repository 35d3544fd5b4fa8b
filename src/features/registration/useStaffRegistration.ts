import { computed, reactive, shallowReactive, watch } from 'vue'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { latest } from '@/common/latest'
import { p } from '@/common/p'
import type { Answer } from '@/common/request'
import { findNodeById, mapOptionList, type Option, type TreeOption } from '@/components/form/FormRuleHelpers'
import { BIND_ID_FIELD, BIND_SELECT_TIP, COMPANY_TYPE_CONTRACTOR, ORG_FORM_FIELDS, type BindType } from './RegistrationOrgTypes'

type Id = number | ''

interface Company extends Option {
  company_type?: number | string
}

const emptyLists = () => ({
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
  /** Each kind keeps its list, as it keeps the choice made from it. */
  const organisationsOf = shallowReactive<Partial<Record<BindType, Company[]>>>({})

  const organisationField = computed(() => ORG_FORM_FIELDS.find(({ type }) => type === model.type)!)
  const organisationList = computed(() => organisationsOf[model.type] ?? [])
  const currentBindId = computed(() => model[BIND_ID_FIELD[model.type]])
  const isCompany = computed(() => model.type === 1)
  const isProjectRequired = computed(() => {
    const company = organisationList.value.find(({ id }) => id === currentBindId.value)
    return !isCompany.value || Number(company?.company_type) === COMPANY_TYPE_CONTRACTOR
  })
  const checkedBumenName = computed(() => findNodeById(lists.departments, model.bumenID)?.name ?? '')

  /** One of the lists. An answer for a choice that has changed since is dropped. */
  function loader<T>(apply: (data: T | undefined) => void) {
    const turns = latest()
    let missing: (() => Promise<Answer<T>>) | undefined

    async function load(call?: () => Promise<Answer<T>>) {
      const isCurrent = turns.start()
      missing = call
      apply(undefined)
      if (!call) return
      const { data } = await busy(call())
      if (!isCurrent()) return
      missing = undefined
      apply(data)
    }
    /** Whoever opens a list that didn't come asks for it again. */
    return { load, loadMissing: () => { if (missing) void load(missing) } }
  }
  const organisations = loader<Company[]>(data => {
    if (data) organisationsOf[model.type] = mapOptionList(data, ['company_type'])
  })
  const projects = loader<Option[]>(data => { lists.projects = mapOptionList(data) })
  const departments = loader<TreeOption[]>(data => { lists.departments = data ?? [] })
  const positions = loader<Option[]>(data => { lists.positions = mapOptionList(data) })

  watch(() => model.type, type => void organisations.load(() => api.groupIndex({ type })), { immediate: true })

  // The type counts as a change too: going back to a kind whose organisation is still chosen loads its projects again.
  watch([() => model.type, currentBindId], ([, id]) => {
    model.project_id = ''
    void projects.load(id ? () => api.projectProject({ id }) : undefined)
  })

  watch([() => model.type, currentBindId, () => model.project_id, isProjectRequired], () => {
    model.bumenID = ''
    void departments.load(departmentCall())
  })

  function departmentCall() {
    const { project_id } = model
    const company = currentBindId.value
    if (!isCompany.value || !company) return
    if (project_id) return () => api.projectStructure<TreeOption[]>({ id: project_id })
    if (!isProjectRequired.value) return () => api.groupDepartment<TreeOption[]>({ id: company })
  }

  watch([() => model.type, currentBindId, () => model.bumenID], () => {
    model.position_id = ''
    void positions.load(positionCall())
  })

  function positionCall() {
    const { type, bumenID: id, project_id } = model
    if (type === 2 && currentBindId.value) return () => api.v2AppUserAsyncPosition<Option[]>()
    if (type !== 1 || !id) return
    return () => (project_id ? api.projectPosition<Option[]>({ id, project_id }) : api.groupPosition<Option[]>({ id }))
  }

  function refuse(text: string) {
    p.t(text, 'none', 1000)
    return false
  }

  return {
    model, lists, organisationList, organisationField, currentBindId, isCompany, isProjectRequired, checkedBumenName,
    beforeOpenOrganisation: organisations.loadMissing,
    beforeOpenProject: () => (currentBindId.value ? projects.loadMissing() : refuse(BIND_SELECT_TIP[model.type])),
    beforeOpenZhiwei: () => (isCompany.value && !model.bumenID ? refuse('请先选择所在部门') : positions.loadMissing()),
    beforeOpenBumen() {
      if (!currentBindId.value) return refuse('请先选择企业')
      return isProjectRequired.value && !model.project_id ? refuse('请先选择项目') : departments.loadMissing()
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
