import { listOf, recordOf, settingsOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { storedUser } from '@/features/account/userRecord'
import { storage } from '@/kit/storage'
import { OrgType, type OrgTree } from './orgNode'
import { addTreeOriginId } from './OrgTreeOps'
import { readRights, type OrgRights, type RightsAnswer } from './orgRights'

/** The organisation that the pages of the tree open. Other pages name the user's own place in it instead. */
export function ownOrganisation() {
  const { identities_id = '', template_id = '' } = storedUser() ?? {}
  return { identities_id, template_id }
}

/** A project with an organisation of its own. */
export interface OrgProject {
  id: number
  /** The number of its organisation. */
  main_id: number
  name: string
}

interface ProjectRow {
  id: number
  project_id: Id
  name: string
}

/** For choosing people everybody sees all of the organisation, for working on it only what they may. */
const reach = (isWhole: boolean) => ({ ...ownOrganisation(), ...(isWhole && { is_show_all: 1 }) })

export async function listOrgProjects(isWhole = false) {
  const rows = listOf(await api.orgProjectNodeProject<ProjectRow[]>(reach(isWhole)))
  return rows.map(({ id, project_id, name }): OrgProject => ({ id: Number(project_id), main_id: id, name }))
}

/** What the user may do in the organisation. */
export async function askRights(project_id: number, before?: OrgRights) {
  const { identities_id } = ownOrganisation()
  const ask = () => api.orgProjectNodeIsShowAddProject<RightsAnswer>({ identities_id, org_type: OrgType.project, project_id })
  const answer = identities_id ? settingsOf(await ask()) : undefined
  return readRights(answer, storedUser(), before)
}

/** Whether the user should be asked to set up a project first. */
export async function lacksProject(org_type: OrgType) {
  const { identities_id } = ownOrganisation()
  const { is_show } = settingsOf(await api.orgProjectNodeIsShowAddProject<{ is_show: number }>({ identities_id, org_type }))
  return Boolean(Number(is_show))
}

/** A tree that one can look at. */
export interface TreePlace {
  type: OrgType
  /** Of a project's tree; 0 while none is chosen. */
  projectId: number
}

export async function readTree({ type, projectId }: TreePlace, isWhole = false) {
  const project = type === OrgType.project && { project_id: projectId }
  const { list, org_type, org_identities_id } = recordOf(await api.orgTemplateNodeTree<OrgTree>({ ...reach(isWhole), ...project }))
  if (org_identities_id) storage.set('org_identities_id', org_identities_id)
  return { org_type: Number(org_type) as OrgType, list: addTreeOriginId(list ?? []) }
}
