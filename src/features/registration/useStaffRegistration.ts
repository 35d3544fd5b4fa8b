/*
 * Keeps the chain of choices that places an employee, and loads the list for each link from the
 * links above it. A change higher up empties what lies below, the `beforeOpen…` guards refuse a
 * picker whose precondition is missing, and `buildRegisterParams` turns the chain into request
 * fields. Which links count depends on `model.type`.
 */
import { computed, reactive, watch } from 'vue'
import { p } from '@/common/p'
import { useChoices } from '@/common/useChoices'
import { findNameById, findNodeById } from '@/components/form/FormRuleHelpers'
import {
  listCommonPositions, listDepartments, listOrganisations, listPositions, listProjects, type Organisation,
} from './organisations'
import { BIND_ID_FIELD, BIND_SELECT_TIP, COMPANY_TYPE_CONTRACTOR, ORG_FORM_FIELDS, type BindType } from './RegistrationOrgTypes'

type Chosen = number | ''

/** Where an employee belongs: kind, organisation, project, department, position. */
export function useStaffRegistration() {
  const model = reactive({
    type: 1 as BindType,
    enterprise_id: '' as Chosen,
    department_id: '' as Chosen,
    workgroup_id: '' as Chosen,
    team_id: '' as Chosen,
    custom_id: '' as Chosen,
    project_id: '' as Chosen,
    bumenID: '' as Chosen,
    position_id: '' as Chosen,
  })
  const organisationField = computed(() => ORG_FORM_FIELDS.find(({ type }) => type === model.type)!)
  const currentBindId = computed(() => model[BIND_ID_FIELD[model.type]])
  const isCompany = computed(() => model.type === 1)

  // A change at one link clears every link below it, at once: no list is asked for by a choice that has gone.
  const atOnce = { flush: 'sync' } as const
  // The kind is watched as well, since two kinds may hold the same id and `currentBindId` would
  // then not change. All three fields are cleared here because the watchers below stay silent when
  // their own source was already empty, as with a department chosen without a project.
  watch([() => model.type, currentBindId], () => Object.assign(model, { project_id: '', bumenID: '', position_id: '' }), atOnce)
  watch(() => model.project_id, () => { model.bumenID = '' }, atOnce)
  watch(() => model.bumenID, () => { model.position_id = '' }, atOnce)

  /** Each kind keeps its list, as it keeps the choice made from it. */
  const known: Partial<Record<BindType, Organisation[]>> = {}
  const organisations = useChoices(async () => {
    // Read before the wait, so the answer is filed under the kind it was asked for even if another
    // is chosen meanwhile.
    const { type } = model
    const list = known[type] ?? await listOrganisations(type)
    // An empty list isn't kept; `??` would accept it and the kind would never be asked for again.
    if (list.length) known[type] = list
    return list
  })
  const organisation = computed(() => organisations.list.find(({ id }) => id === currentBindId.value))
  // While the company isn't found in the list, its type is NaN and no project is required.
  const isProjectRequired = computed(() =>
    !isCompany.value || Number(organisation.value?.company_type) === COMPANY_TYPE_CONTRACTOR)

  const projects = useChoices(async () => (currentBindId.value ? listProjects(currentBindId.value) : []))

  const departments = useChoices(async () => {
    const { project_id: project } = model
    // The company must be found in the list, not merely chosen, because its `company_type` decides
    // whether a project has to come first.
    if (!isCompany.value || !organisation.value || (isProjectRequired.value && !project)) return []
    return listDepartments({ company: organisation.value.id, project })
  })

  const positions = useChoices(async () => {
    // Kind 2 has no department link below it, so its choice alone opens the common positions.
    if (model.type === 2) return currentBindId.value ? listCommonPositions() : []
    return model.bumenID ? listPositions(model.bumenID, model.project_id) : []
  })

  // Returns false so that a guard can end in `|| refuse(…)`: true lets the picker open, false
  // comes with the tip.
  function refuse(text: string) {
    p.t(text, 'none', 1000)
    return false
  }

  return {
    model, organisationField, isCompany, isProjectRequired, organisations, projects, departments, positions,
    organisationName: computed(() => findNameById(organisations.list, currentBindId.value)),
    checkedBumenName: computed(() => findNodeById(departments.list, model.bumenID)?.name ?? ''),
    beforeOpenProject: () => Boolean(currentBindId.value) || refuse(BIND_SELECT_TIP[model.type]),
    beforeOpenZhiwei: () => !isCompany.value || Boolean(model.bumenID) || refuse('请先选择所在部门'),
    beforeOpenBumen() {
      if (!currentBindId.value) return refuse('请先选择企业')
      return !isProjectRequired.value || Boolean(model.project_id) || refuse('请先选择项目')
    },
    // `department_id` is sent from `bumenID`; the model's own `department_id` is the choice for
    // kind 2 and goes out as `bind_id`. Enterprise 7, department 4 and position 9 without a
    // project give `bind_id` 7, `department_id` 4, `position_id` 9 and no `project_id`. Kinds 3 to
    // 5 send neither department nor position.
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
