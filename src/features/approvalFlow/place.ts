import { recordOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { ownPost } from '@/features/account/userRecord'

/** The company or project for which the user asks. */
export interface Place {
  id: Id
  name: string
}

export async function readPlace(): Promise<Place> {
  const { category, person_id } = ownPost()
  const { id, name } = recordOf(await api.projectEnterprise<Partial<Place>>({ category, person_id }))
  return { id: id ?? '', name: name ?? '' }
}

export const isOfProject = () => ownPost().category === 2

/** Who asks, as requests for a place name them. */
export const postAt = ({ id }: Place) => ({ ...ownPost(), project_id: isOfProject() ? Number(id) : undefined })
