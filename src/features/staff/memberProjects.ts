import { listOf, type Id } from '@/common/answers'
import { api } from '@/common/api'

/** A project that a member of the company may see, or that is there to choose. */
export interface MemberProject {
  prid: Id
  Name: string
}

export const listProjectsOf = async (userid?: string) => listOf(await api.getuserproject<MemberProject[]>({ userid }))

export const listCompanyProjects = async () => listOf(await api.getAllprojectList<MemberProject[]>())

export const chooseProjects = (userid: string | undefined, proid: string[]) => api.postuserproject({ userid, proid })
