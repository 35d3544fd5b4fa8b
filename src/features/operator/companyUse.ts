import { recordOf, rowsOf, type Id, type Numeric, type PageQuery } from '@/common/answers'
import { api } from '@/common/api'

interface CompanyProfile {
  Name?: string
  Code?: string
  username?: string
  Phone?: string
  Email?: string
  /** Its figures. */
  user_data?: { name: string; value?: Numeric }[]
}

export const readCompany = async (id?: Id) => recordOf(await api.groupoadateone<CompanyProfile>({ id }))

interface CompanyUser {
  id: Id
  name: string
  login_count?: Numeric
  status_name?: string
  login_time?: string
}

export const listUsers = async (query: PageQuery & { groupid?: Id }) => rowsOf(await api.groupoadateUser<CompanyUser[]>(query))

interface Visit {
  group_name: string
  ip?: string
  page?: string
  time?: string
}

export const listVisits = async (query: PageQuery & { groupid?: Id; userid?: Id }) =>
  rowsOf(await api.groupoadateVisitRecord<Visit[]>(query))

/** Nothing is written as 0, too. */
export const orDashes = (value?: Numeric) => (Number(value) === 0 ? '' : value ?? '')
