import { isSet } from '@/common/answers'
import type { UserRecord } from '@/features/account/userRecord'
import { OrgType } from './orgNode'

/** What the user may see and do in the organisation. */
export interface OrgRights {
  canAddProjectStructure: boolean
  canProcessSetting: boolean
  canViewCompanyOrg: boolean
  canManageCompanyOrg: boolean
  canManageProjectOrg: boolean
}

export interface RightsAnswer {
  has_project_manage_permission?: number
  has_approval_process_config_permission?: number
  can_view_company_org?: number
  can_manage_company_org?: number
  can_manage_project_org?: number
}

type User = Partial<UserRecord> | undefined

/** Without an answer nothing can be edited; the approval settings check for themselves who may use them. */
export function readRights(answer: RightsAnswer | undefined, user: User, before?: OrgRights): OrgRights {
  const { can_view_company_org = before?.canViewCompanyOrg ?? user?.is_show_enterprise_org } = answer ?? {}
  return {
    canAddProjectStructure: isSet(answer?.has_project_manage_permission),
    canProcessSetting: answer ? isSet(answer.has_approval_process_config_permission) : true,
    canViewCompanyOrg: isSet(can_view_company_org),
    canManageCompanyOrg: isSet(answer?.can_manage_company_org),
    canManageProjectOrg: isSet(answer?.can_manage_project_org),
  }
}

/** The trees between which the user can choose. */
export const visibleTrees = ({ canViewCompanyOrg }: OrgRights, user: User): OrgType[] =>
  canViewCompanyOrg && isSet(user?.is_show_enterprise_org) ? [OrgType.company, OrgType.project] : [OrgType.project]

export const mayEdit = (type: OrgType | undefined, rights: OrgRights | undefined, user: User) => type === OrgType.company
  ? isSet(user?.is_edit_enterprise_org) && Boolean(rights?.canManageCompanyOrg)
  : Boolean(rights?.canManageProjectOrg)

/** The first of the wanted projects that is on the list, else the first there. */
export const chooseProject = (projects: readonly { id: number }[], wanted: unknown[]) =>
  wanted.map(Number).find(id => projects.some(project => project.id === id)) ?? projects[0]?.id ?? 0

/** Whose approval settings belong to a tree: without a project they are the company's. */
export const approvalPlace = (type: OrgType | undefined, projectId: number) => type === OrgType.project && projectId
  ? { category: OrgType.project, project_id: projectId }
  : { category: OrgType.company, project_id: '' }
