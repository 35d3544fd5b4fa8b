import { listOf, recordOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { statusOf } from '@/features/approvalFlow/decision'

/** A company that wants to use the service, or does. */
export interface CompanyApplication {
  ID: Id
  GroupID?: Id
  Name?: string
  groupname?: string
  statusname?: string
  code?: string
  email?: string
}

export interface CompanyDetail {
  groupname?: string | null
  code?: string | null
  username?: string | null
  phone?: string | null
  email?: string | null
}

export const listCompanies = async ({ tab: status }: { tab: number }) =>
  ({ rows: listOf(await api.checkList<CompanyApplication[]>({ status })) })
export const decideCompany = ({ ID }: CompanyApplication, isAgreed: boolean) => api.checkstatus({ id: ID, status: statusOf({ isAgreed }) })

export const isStopped = ({ statusname }: CompanyApplication) => statusname === '停止服务'
export const switchService = (company: CompanyApplication) =>
  api.serviveAduit({ groupid: company.GroupID, status: isStopped(company) ? 2 : 1 })

export const readCompany = async ({ ID, groupname, code, email }: CompanyApplication) =>
  recordOf(await api.checkDetail<CompanyDetail>({ id: ID, groupname, code, email }))
