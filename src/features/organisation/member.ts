import { listOf, recordOf, settingsOf, type Id } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import type { Answer } from '@/common/request'
import { findNode } from '@/common/tree'
import { storage } from '@/kit/storage'
import { OrgType, type OrgNode } from './orgNode'
import { addTreeOriginId, expandPositionHolders, setTreeDisabledByUser } from './OrgTreeOps'
import { readTree } from './structure'
import { CHOSEN_PROJECT } from './useOrgPlace'

/** Where the form of a member was opened, and for whom. */
export interface MemberPlace {
  identities_id: Id
  node_id: Id
  org_type: OrgType
  dep_name?: string
  /** The member to edit. */
  id?: Id
  /** Below whom somebody is added: only the server knows the department for that. */
  person_id?: Id
  template_id?: Id
  has_holder?: 0 | 1
  is_dept_leader?: 0 | 1
}

/** How somebody stands in a department or post. */
export interface OrgMember {
  /** Empty for whoever is added. */
  id: Id
  identities_id: Id
  node_id: Id
  org_type: OrgType
  name: string
  mobile: string
  department: string
  /** The person to whom the member answers. */
  direct_user_identity_id?: number
  /** Of somebody who is added: holds the department or post. */
  is_dept_leader: number
  is_admin: number
  is_set_org: number
  org_self_pos_id: number | ''
  is_major_dept: number
}

type MemberRecord = { [field in keyof OrgMember]?: OrgMember[field] | null } & { node_name?: string }

export const isHeld = ({ has_holder, person_id }: MemberPlace) => Number(has_holder) === 1 || Boolean(person_id)

export async function readMember(place: MemberPlace): Promise<OrgMember> {
  const { identities_id, node_id, org_type, id = '', dep_name = '' } = place
  const stored = id ? recordOf(await api.orgSelfPersonInfo<MemberRecord>({ id, node_id })) : {}
  return {
    id,
    identities_id,
    node_id,
    org_type,
    name: stored.name ?? '',
    mobile: stored.mobile ?? '',
    department: stored.node_name || dep_name,
    direct_user_identity_id: Number(stored.direct_user_identity_id) || undefined,
    is_dept_leader: Number(stored.is_dept_leader ?? (!isHeld(place) && place.is_dept_leader)) ? 1 : 0,
    is_admin: Number(stored.is_admin) ? 1 : 0,
    is_set_org: Number(stored.is_set_org) ? 1 : 0,
    org_self_pos_id: Number(stored.org_self_pos_id) || '',
    is_major_dept: Number(stored.is_major_dept) ? 1 : 0,
  }
}

/** Whoever is added below a person belongs where the server says. */
export async function resolveMemberParent({ person_id, template_id, identities_id, org_type }: MemberPlace) {
  const place = { person_id, org_type: org_type || OrgType.project, identities_id, template_id }
  return settingsOf(await api.orgSelfNodeResolveMemberParent<{ node_id: number; node_name: string }>(place))
}

/** Whoever stands in a department or post under this number, which may be another one than the tree's own. */
async function findMember({ node_id, org_type, mobile }: OrgMember) {
  const { list } = await readTree({ type: org_type, projectId: Number(storage.get(CHOSEN_PROJECT)) || 0 })
  const node = findNode(expandPositionHolders(list), ({ id }) => Number(id) === Number(node_id))
  return node?.children?.find(({ isUser, mobile: other }) => isUser && other === mobile)
}

const addMember = addOnce('成员', {
  toSend: async (member: OrgMember, settle: () => Promise<void>) => {
    await settle()
    return { ...member }
  },
  send: api.orgSelfPersonAdd,
  // Somebody who works elsewhere in the company has an id already, and is new only here.
  async list(member) {
    const found = await findMember(member)
    return found ? [{ person: found.originId! }] : []
  },
  isUnique: true,
  change: ({ person }, member) => api.orgSelfPersonAdd({ ...member, id: person }),
})

/** Adds or changes a member. A refusal may tell whether the member can hold the department or post. */
export async function saveMember(member: OrgMember, settle: () => Promise<void>) {
  try {
    return await (member.id ? api.orgSelfPersonAdd(member) : addMember(member, settle))
  } catch (refusal) {
    const { is_dept_leader } = (refusal as Answer<Partial<OrgMember> | null>).data ?? {}
    if (is_dept_leader !== undefined) member.is_dept_leader = Number(is_dept_leader)
    throw refusal
  }
}

/** Somebody who works in the company already. */
export interface Employee {
  id: number
  name: string
  mobile?: string | null
}

export const listEmployees = async () => listOf(await api.orgSelfPersonGroupEmployee<Employee[]>())

/** The people of the tree from which the form was opened. */
export const readLeaders = () =>
  setTreeDisabledByUser(expandPositionHolders(addTreeOriginId(storage.get<OrgNode[]>('structure_list') ?? [])))
