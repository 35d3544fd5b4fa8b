import { listOf } from '@/common/answers'
import { api } from '@/common/api'
import { storedUser } from '@/features/account/userRecord'
import { OrgType, type OrgNode } from './orgNode'

/** The identity in which the user works, not the organisation that `identities_id` usually names. */
export const ownIdentity = () => Number(storedUser()?.org_identities_id || storedUser()?.identities_id) || 0

export const listCompanyPeople = async () =>
  listOf(await api.orgTempFirmEmpPos<OrgNode[]>({ type: 0, category: OrgType.company, identities_id: ownIdentity() }))

/** The tree comes within a further list, which may be written as a record. */
export async function listProjectPeople(project_id: number) {
  const question = { type: 0, category: OrgType.project, identities_id: ownIdentity(), project_id }
  const { data } = await api.orgTempFirmEmpPos<object | null>(question)
  return Object.values(data ?? {}).flat() as OrgNode[]
}

/** A project's people, as one more branch of the company's tree. */
const PROJECT_SECTION = 'sec_project'
export const projectSection = (children: OrgNode[]): OrgNode => ({ id: PROJECT_SECTION, pid: 0, name: '项目组织架构', children })

export const isPerson = ({ isUser }: OrgNode) => Number(isUser) === 1
export const personId = ({ org_self_person_id, id }: OrgNode) => Number(org_self_person_id || id)

interface PersonEntry {
  value: string
  label: string
  /** Only people can be picked. */
  disabled: boolean
  node: OrgNode
  children?: PersonEntry[]
}

/** A person has the same key wherever they stand. */
export const personKey = (id: number) => `p_${id}`

export const personEntries = (nodes: readonly OrgNode[], prefix = 'n_'): PersonEntry[] => nodes.map(node => {
  const { id, name, position, children = [] } = node
  return isPerson(node)
    ? { value: personKey(personId(node)), label: position ? `${name}（${position}）` : name, disabled: false, node }
    : { value: prefix + id, label: name, disabled: true, node, children: personEntries(children, id === PROJECT_SECTION ? 'pn_' : prefix) }
})
