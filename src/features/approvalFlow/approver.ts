import type { Id, PageQuery } from '@/common/answers'
import { ownPost, storedUser } from '@/features/account/userRecord'

/** What a list of requests is asked for: the one of a tab. */
export interface ArvQuery extends PageQuery {
  tab: number
  search: string
}

/** Who asks for a list, and for which project. */
export function approverParams(project_id?: Id) {
  const { category, identities_id, person_id } = ownPost()
  return { project_id, category, identities_id, person_id }
}

/** Who asks for a list, for the project in which they work. */
export const ownApprover = () => approverParams(storedUser()?.project_id)
