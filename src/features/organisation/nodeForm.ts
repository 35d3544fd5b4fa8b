import { listOf } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { mergeSince } from '@/common/merge'
import { walk } from '@/common/tree'
import { isPost, OrgNodeType, OrgType, type OrgNode, type TeamKind } from './orgNode'
import { findNodeById, isOrgNode } from './OrgTreeOps'
import type { Spot } from './nodeActions'
import { ownOrganisation, readTree } from './structure'

/** What the user enters of a department or post. */
interface NodeForm {
  node_type: OrgNodeType
  is_division: boolean
  team_kind: TeamKind
  /** One of the project's; empty for none. */
  work_type: string
}

export const newNode = (node_type: OrgNodeType): NodeForm =>
  ({ node_type, is_division: node_type === OrgNodeType.department, team_kind: '', work_type: '' })

export const formOf = (node: OrgNode): NodeForm => ({
  node_type: isPost(node) ? OrgNodeType.post : OrgNodeType.department,
  is_division: Number(node.is_division) === 1,
  team_kind: node.team_kind ?? '',
  work_type: readWorkTypes(node.work_type)[0] ?? '',
})

/** The server writes one name, a list, or the list as JSON text. */
export function readWorkTypes(value: OrgNode['work_type']): string[] {
  if (Array.isArray(value)) return value.filter(Boolean)
  const text = value?.trim() ?? ''
  if (!text.startsWith('[')) return text ? [text] : []
  try {
    return readWorkTypes(JSON.parse(text))
  } catch {
    return []
  }
}

/** Crews have a work type, and so has every post that is renamed. */
export const hasWorkType = ({ team_kind, node_type }: NodeForm, { org_type }: Spot, isNew: boolean) =>
  org_type === OrgType.project && (team_kind === 'class' || (!isNew && node_type === OrgNodeType.post))

/** Nodes of a project can only be changed once the project has an organisation. */
export const lacksOrganisation = ({ node, org_type }: Spot) => org_type === OrgType.project && !node.org_pm_project_id

const base = ({ node, org_type }: Spot, name: string, { node_type, is_division }: Pick<NodeForm, 'node_type' | 'is_division'>) => ({
  ...ownOrganisation(),
  name,
  org_type,
  is_division: node_type === OrgNodeType.department && is_division ? 1 : 0,
  node_type,
  org_pm_project_id: node.org_pm_project_id ?? undefined,
})

const renamed = ({ node }: Spot) => ({ id: node.originId, pid: node.pid })
const added = ({ node }: Spot) => ({ pid: node.originId, ...(!isOrgNode(node) && { is_user: 1 }) })

const team = (form: NodeForm, spot: Spot, isNew: boolean) => spot.org_type === OrgType.project && {
  team_kind: form.team_kind,
  ...(hasWorkType(form, spot, isNew) && { work_types: form.work_type ? [form.work_type] : [] }),
}

const addNode = addOnce('部门或岗位', {
  toSend: (spot: Spot, name: string, form: NodeForm) => ({
    below: isOrgNode(spot.node) ? spot.node.id : spot.node.pid,
    tree: { type: spot.org_type, projectId: spot.project_id },
    node: { ...base(spot, name, form), ...added(spot), ...team(form, spot, true) },
  }),
  send: ({ node }) => api.orgSelfNodeNodeAdd(node),
  under: ({ below }) => below,
  list: async ({ tree }) => [...walk((await readTree(tree)).list)].map(({ node }) => node).filter(isOrgNode),
  counts: ({ pid, name }, { below, node }) => pid === below && name === node.name,
  isUnique: true,
  change: ({ id, pid }, { node }) => api.orgSelfNodeNodeAdd({ ...node, id, pid, is_user: undefined }),
})

const valuesOf = (node: OrgNode) => ({ name: node.name, ...formOf(node) })

/** A colleague may have changed the rest of it since the tree was loaded, or moved it. */
function changeOf(spot: Spot, hasTeam: boolean) {
  const bringIn = mergeSince(valuesOf(spot.node))
  return async (mine: ReturnType<typeof valuesOf>) => {
    const { list } = await readTree({ type: spot.org_type, projectId: spot.project_id })
    const now = { ...spot, node: findNodeById(list, spot.node.id) ?? spot.node }
    const { name, ...form } = bringIn(mine, valuesOf(now.node))
    return api.orgSelfNodeNodeAdd({ ...base(now, name, form), ...renamed(now), ...(hasTeam && team(form, now, false)) })
  }
}

/** Adds a department or post below the node, or changes the node itself, as often as its dialog is confirmed. */
export function useNodeSaving(spot: Spot, isNew: boolean) {
  const change = changeOf(spot, true)
  return (name: string, form: NodeForm) => (isNew ? addNode(spot, name, form) : change({ name, ...form }))
}

/** Changes nothing but the name. */
export function useRenaming(spot: Spot) {
  const change = changeOf(spot, false)
  return (name: string) => change({ ...valuesOf(spot.node), name })
}

interface LabourTemplate {
  wage_config?: (string | { name?: string })[] | null
}

/** The work types for which a project takes people on. */
export async function listWorkTypes(project_id: number) {
  if (project_id <= 0) return []
  const templates = listOf(await api.laborSpecialtyIndex<LabourTemplate[]>({ project_id }))
  const names = templates.flatMap(({ wage_config }) => wage_config ?? [])
    .map(entry => (typeof entry === 'string' ? entry : entry.name ?? '').trim())
  return [...new Set(names)].filter(Boolean)
}
