/** The kinds of organisation that an employee may join. */
export const REG_TYPES = [
  { id: 1, name: '企业类', type: 'enterprise' },
  { id: 2, name: '部门类', type: 'department' },
  { id: 3, name: '工作组类', type: 'workgroup' },
  { id: 4, name: '团队类', type: 'team' },
  { id: 5, name: '自定义类', type: 'custom' },
] as const

/**
 * Derived from the `id`s above, so it is the union 1 | 2 | 3 | 4 | 5. A sixth entry there stops
 * `BIND_ID_FIELD` and `BIND_SELECT_TIP` from compiling until they have its key too.
 */
export type BindType = (typeof REG_TYPES)[number]['id']
type OrgField = 'enterprise_id' | 'department_id' | 'workgroup_id' | 'team_id' | 'custom_id'

/** Each kind keeps its own choice. */
export const BIND_ID_FIELD: Record<BindType, OrgField> = {
  1: 'enterprise_id',
  2: 'department_id',
  3: 'workgroup_id',
  4: 'team_id',
  5: 'custom_id',
}

export const BIND_SELECT_TIP: Record<BindType, string> = {
  1: '请先选择企业',
  2: '请先选择部门',
  3: '请先选择工作组',
  4: '请先选择团队',
  5: '请先选择名称',
}

/**
 * As an array, this isn't checked for completeness: `useStaffRegistration` finds an entry by
 * `type` and asserts that there is one. `prop` must name the same field as `BIND_ID_FIELD` does
 * for that number.
 */
export const ORG_FORM_FIELDS = [
  { type: 1, key: 'enterprise', prop: 'enterprise_id', label: '企业名称', title: '选择企业', placeholder: '请选择企业', message: '请选择企业' },
  { type: 2, key: 'department', prop: 'department_id', label: '部门名称', title: '选择部门', placeholder: '请选择部门', message: '请选择部门' },
  { type: 3, key: 'workgroup', prop: 'workgroup_id', label: '工作组名称', title: '选择工作组', placeholder: '请选择工作组', message: '请选择工作组' },
  { type: 4, key: 'team', prop: 'team_id', label: '团队名称', title: '选择团队', placeholder: '请选择团队', message: '请选择团队' },
  { type: 5, key: 'custom', prop: 'custom_id', label: '名称', title: '选择名称', placeholder: '请选择自定义名称', message: '请选择名称' },
] as const

/**
 * Compared after `Number()`, so a `company_type` of '1' matches too.
 */
export const COMPANY_TYPE_CONTRACTOR = 1
