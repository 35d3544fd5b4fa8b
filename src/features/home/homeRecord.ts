import { listOf, recordOf, settingsOf } from '@/common/answers'
import { api } from '@/common/api'
import type { RequestOptions } from '@/common/request'
import { keepMenu, type MenuGroup } from '@/features/account/menu'
import { sourceFrom } from '@/features/account/session'
import { ownPlace, userOf, type UserRecord } from '@/features/account/userRecord'
import { storage } from '@/kit/storage'
import { currentCompany, type CurrentIdentity, type IdentityChoice, type IdentityCompany } from './HomeIdentityHelpers'

const unasked = { isSilent: true }

/** The user's identities, and the record of the current one. The phone keeps only that. */
export interface Home {
  companies?: IdentityCompany[]
  user: UserRecord
}

export async function readHome(options: RequestOptions): Promise<Home> {
  const companies = listOf(await api.v2AppUserGetUserIdentities<IdentityCompany[]>({}, options))
  const identity = { org_identities_id: currentCompany(companies)?.id ?? 0, source_from: sourceFrom() }
  return { companies, user: userOf(await api.getuserInfo<UserRecord>(identity, options)) }
}

/** Who the user was when the record was stored; the post isn't in it. */
export const storedIdentity = (): CurrentIdentity => ({ projectId: Number(ownPlace().project_id) || 0, positionName: '' })

export async function switchIdentity({ companyId, project: { project_id, departments } }: IdentityChoice) {
  // Each company has leave types of its own, and nobody may ask for those of another when theirs can't be loaded.
  storage.remove('leaveType')
  const identity = { id: companyId, project_id, person_id: departments?.person_id }
  keepMenu(listOf(await api.v2AppUserUpUserIdentitiesDefaultId<MenuGroup[]>(identity)))
}

export const readDefaultProject = async () => recordOf(await api.getDefaultProjects<{ proid: number }>({}, unasked)).proid

/** Whether the project lets the user in only after an exam; a gate that doesn't answer keeps nobody out. */
export async function needsExam({ project_id, org_self_person_id }: UserRecord) {
  if (!project_id) return false
  const person = Number(org_self_person_id) > 0 ? { person_id: org_self_person_id } : {}
  const answer = await api.examEntryExamGate<{ need_exam: number }>({ project_id, ...person }, unasked).catch(() => undefined)
  return Number(answer?.data?.need_exam) === 1
}

/** Whether the company still has to set up its organisation, and the user may. */
export async function needsStructure(menu: MenuGroup[]) {
  const { is_pop_set_org } = settingsOf(await api.isPopSetOrg<{ is_pop_set_org: number }>({}, unasked))
  return Number(is_pop_set_org) === 1 &&
    menu.some(({ child }) => child?.some(({ childs }) => childs?.some(({ Name }) => Name === '组织架构')))
}
