import { listOf } from '@/common/answers'
import { api } from '@/common/api'
import type { Confirmation } from '@/common/questions'
import { ownOrganisation } from '@/features/organisation/structure'

type Flag = 0 | 1 | boolean

/** A member of the organisation, on the job or dismissed. */
export interface MemberTableRow {
  id: number
  name: string
  dept_name: string
  position: string
  is_dept_leader: Flag
  is_admin: Flag
  is_del: Flag
  /** How the server words the state. */
  is_del_text: string
  regtime: string
}

export async function listMembers(keyword: string) {
  const { identities_id } = ownOrganisation()
  return listOf(await api.orgSelfPersonIndex<MemberTableRow[]>({ identities_id, keyword }))
}

export const dismissMember = ({ id }: MemberTableRow, is_confirm: 0 | 1) =>
  api.orgSelfPersonDimission<Confirmation>({ id, is_confirm })

export const dismissMembers = (members: MemberTableRow[], is_confirm: 0 | 1) =>
  api.orgSelfPersonBatchDimission<Confirmation>({ id: members.map(({ id }) => id), is_confirm })
