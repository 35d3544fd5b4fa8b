import { isSet, listOf } from '@/common/answers'
import { api } from '@/common/api'
import type { Confirmation } from '@/common/questions'
import { ownOrganisation } from '@/features/organisation/structure'

/** A member of the organisation, on the job or dismissed. */
export interface MemberTableRow {
  id: number
  name: string
  dept_name: string
  position: string
  is_dept_leader: boolean
  is_admin: boolean
  is_del: boolean
  /** How the server words the state. */
  is_del_text: string
  regtime: string
}

export async function listMembers(keyword: string) {
  const { identities_id } = ownOrganisation()
  const members = listOf(await api.orgSelfPersonIndex<MemberTableRow[]>({ identities_id, keyword }))
  return members.map(({ is_dept_leader, is_admin, is_del, ...member }): MemberTableRow =>
    ({ ...member, is_dept_leader: isSet(is_dept_leader), is_admin: isSet(is_admin), is_del: isSet(is_del) }))
}

export const dismissMember = ({ id }: MemberTableRow, is_confirm: 0 | 1) =>
  api.orgSelfPersonDimission<Confirmation>({ id, is_confirm })

export const dismissMembers = (members: MemberTableRow[], is_confirm: 0 | 1) =>
  api.orgSelfPersonBatchDimission<Confirmation>({ id: members.map(({ id }) => id), is_confirm })
