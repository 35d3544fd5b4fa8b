import { listOf, rowsOf } from '@/common/answers'
import { api } from '@/common/api'

interface ProjectRow {
  ID: number
  Name: string
  InnCode?: string | null
}

interface Author {
  userID: number
  username: string
}

export const searchProjects = async ({ search, filter }: { search: string; filter?: object }) =>
  rowsOf(await api.getprojectList<ProjectRow[]>({ ...filter, search }))

export const listAuthors = async (proid?: string) => listOf(await api.workloggetprojectuserlist<Author[]>({ proid }))
