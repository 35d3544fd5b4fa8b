import type { Id, Named } from '@/common/answers'

/** Everybody, the members of some departments, or some people. */
export const AudienceType = { everybody: 0, departments: 1, people: 2 } as const
export type AudienceType = (typeof AudienceType)[keyof typeof AudienceType]

/** What is chosen in one organisation: departments, or people by their `org_self_person_id`. */
export interface AudienceGroup {
  type: 'company' | 'project'
  name: string
  project_id?: Id
  depts?: Named[]
  users?: Named[]
}

/** Who may read a notice. What was chosen of the other kind stays, but doesn't count. */
export interface Audience {
  type: AudienceType
  deptGroups: AudienceGroup[]
  selectUsers: AudienceGroup[]
}

export const peopleIn = ({ selectUsers }: Pick<Audience, 'selectUsers'>) => selectUsers.flatMap(({ users }) => users ?? [])
const departmentsIn = ({ deptGroups }: Audience) => deptGroups.flatMap(({ depts }) => depts ?? [])

export function audienceText(audience: Audience) {
  if (audience.type === AudienceType.departments) return `已选${departmentsIn(audience).length}个部门`
  if (audience.type === AudienceType.people) return `已选${peopleIn(audience).length}人`
  return '所有人'
}

/** What is still to be chosen. */
export function lackOf(audience: Audience) {
  if (audience.type === AudienceType.departments && !departmentsIn(audience).length) return '请选择可见部门'
  if (audience.type === AudienceType.people && !peopleIn(audience).length) return '请选择指定成员'
}

/** As the server takes it. */
export function audienceFields(audience: Audience) {
  const { type, deptGroups } = audience
  return {
    type,
    ...(type === AudienceType.departments && {
      dept_list: deptGroups.flatMap(group => (group.depts ?? []).map(({ id }) => ({
        dept_id: Number(id),
        dept_type: group.type === 'project' ? 2 : 1,
        project_id: group.type === 'project' ? Number(group.project_id) || 0 : 0,
      }))),
    }),
    ...(type === AudienceType.people && { person_ids: peopleIn(audience).map(({ id }) => id) }),
  }
}
