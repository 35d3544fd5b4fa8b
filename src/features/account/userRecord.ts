import { givenNumber, recordOf, type Id, type Numeric } from '@/common/answers'
import type { Answer } from '@/common/request'
import { storage } from '@/kit/storage'
import { keepMenu, type MenuGroup } from './menu'

/** 1 a company identity, 2 a project identity: only then do requests name a project. */
export type IdentityCategory = 1 | 2

/** The current user in the current identity, kept in storage for every page. */
export interface UserRecord {
  ID: number
  Name: string
  /** The role code; its name comes from the server as `typename`. */
  TypeID: number
  typename: string
  groupid?: number
  GroupID?: number
  groupname: string
  dname: string
  Rank: number
  auth: number
  has_company?: Numeric | null
  labor_entry_pending?: Numeric | null
  labor_entry_id?: number
  app_menu?: MenuGroup[]
  /** The avatar, a path on the server. */
  url?: string
  category: IdentityCategory
  project_id?: number
  /** The position in which the user works now; requests send it as `identities_id`. */
  org_identities_id: number
  /** The organisation whose tree and templates the organisation pages open. */
  identities_id: number
  template_id?: number
  org_self_person_id?: number
  division_id?: number
  staff_type?: number
  is_manager?: number
  is_supper_manager?: number
  is_show_enterprise_org?: number
  is_edit_enterprise_org?: number
  is_engineer_specialty?: number
  attendance?: unknown
}

/** Where the user works now, as lists and requests name it; a project only in a project identity. */
export function ownPlace() {
  const { category, org_identities_id, project_id } = storedUser() ?? {} as Partial<UserRecord>
  return { category: Number(category) || 1, identities_id: org_identities_id, project_id: Number(category) === 2 ? project_id : undefined }
}

/** The place and the post from which the user applies for something. */
export function ownPost() {
  const { staff_type, division_id, org_self_person_id } = storedUser() ?? {} as Partial<UserRecord>
  return { ...ownPlace(), staff_type, division_id, person_id: org_self_person_id }
}

export const companyId = (record: Partial<UserRecord>) => record.groupid || record.GroupID

/** All pages read their ids from the stored record; one without them must never get there. */
export function userOf(answer: Answer<UserRecord>) {
  const user = recordOf(answer)
  if (!user.ID) throw new Error('用户信息不完整')
  return user
}

export const storedUser = () => storage.get<UserRecord>('info')

/** What the user has made, or is to decide. */
export const isOwn = ({ userid }: { userid?: Id }) => Number(userid) === Number(storedUser()?.ID)

/** Nobody may go on in an identity that they have changed for another. */
export const dropUser = () => storage.remove('info')

/** Whoever runs the service for all companies works for none of them. */
export const isOperator = (user?: Partial<UserRecord>) => Number(user?.TypeID) === 110

export function keepUser(record: UserRecord) {
  storage.set('dname', record.dname)
  storage.set('typename', record.typename)
  storage.set('typeID', record.TypeID)
  storage.set('group', companyId(record))
  storage.set('userid', record.ID)
  storage.set('info', record)
  keepMenu(record.app_menu)
}

/** What of the user's site entry is still open. */
export const EntryPendingState = { none: 0, exam: 1, approval: 2, review: 4 } as const

export const entryPendingState = ({ labor_entry_pending }: Partial<UserRecord>) => Number(labor_entry_pending) || EntryPendingState.none

export const hasNoCompany = ({ has_company }: Partial<UserRecord>) => givenNumber(has_company) === 0
