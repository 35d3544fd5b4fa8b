/** What the registration page of another kind of organisation needs to know of that kind. */
export interface OtherRegEntry {
  text: string
  inputLabel?: string
  inputKey?: 'department_name' | 'work_group_name' | 'team_name' | 'custom_name'
  needGroup?: true
  type: 'department' | 'work_group' | 'teams' | 'individual' | 'custom_identity'
}

export const otherRegistrations: OtherRegEntry[] = [
  { text: '部门注册', inputLabel: '部门名称', inputKey: 'department_name', needGroup: true, type: 'department' },
  { text: '工作组注册', inputLabel: '工作组名称', inputKey: 'work_group_name', type: 'work_group' },
  { text: '团队注册', inputLabel: '团队名称', inputKey: 'team_name', type: 'teams' },
  { text: '个人注册', type: 'individual' },
  { text: '自定义', inputLabel: '名称', inputKey: 'custom_name', type: 'custom_identity' },
]
