import { isSet } from '@/common/answers'
import type { TreeKey } from '@/components/tree/treeNode'
import { readList, textOf } from '@/features/siteEntry/siteCode'

/** A part of the organisation that may take new workers. */
export interface EntryTargetNode {
  /** Below 0 for a group that is still to be made. */
  node_id: number
  name?: string
  /** Names from the top, joined by " > ". */
  path?: string
  level?: string
  holder_name?: string | null
  is_new?: number | boolean
  /** Under which a new group is made. */
  class_id?: number
  is_new_class?: number | boolean
  /** At which a new class is made. */
  anchor_id?: number
  team_id?: number
  work_type?: string
  work_types?: string[] | string
  is_new_subordinate?: number | boolean
}

/** A row of the tree: a node, or only a name on the way to one. */
interface TargetRow {
  label: string
  value: TreeKey
  /** A mere name can't be picked. */
  disabled: boolean
  children: TargetRow[]
}

/** A target as codes and the preview name it. */
export interface EntryTarget {
  team_node_id: number
  org_node_id: number
  group_new: 0 | 1
  class_id: number
  group_name: string
  work_type?: string
  anchor_id?: number
}

const BETWEEN = ' > '
const isNewGroup = ({ is_new, node_id }: EntryTargetNode) => isSet(is_new) || node_id < 0
const placeOf = ({ path, name }: EntryTargetNode) => path || name || ''
const segmentsOf = (node: EntryTargetNode) => placeOf(node).split(BETWEEN).map(text => text.trim()).filter(Boolean)

/** "木工班（新建）" is made as "木工班". */
export const stripNewSuffix = (name: string) => name.trim().replace(/[（(]新建[）)]\s*$/, '').trim()

/** "钢筋班2" stands for "钢筋". */
export function stripClassSuffix(name: string) {
  const full = name.trim()
  const kind = full.replace(/\d+$/, '').trim()
  return (kind.endsWith('班') ? kind.slice(0, -1).trim() : kind) || full
}

/** From the first team on, what stands above it says nothing new. */
function fromTeam(segments: string[], teams: ReadonlySet<string>) {
  const start = segments.length > 1 ? segments.findIndex(segment => teams.has(segment)) : 0
  return segments.slice(Math.max(0, start))
}

const teamNames = (nodes: readonly EntryTargetNode[]) =>
  new Set(nodes.filter(({ level }) => level === 'team').map(({ name = '' }) => name))

export function buildOrgTree(nodes: readonly EntryTargetNode[]): TargetRow[] {
  const teams = teamNames(nodes)
  const top: TargetRow[] = []
  const rows = new Map<string, TargetRow>()
  for (const node of nodes) {
    if (!node.node_id || !placeOf(node)) continue
    let siblings = top
    let key = ''
    const segments = fromTeam(segmentsOf(node), teams)
    for (const [index, label] of segments.entries()) {
      const isNode = index === segments.length - 1
      key = key ? key + BETWEEN + label : label
      const taken = rows.get(key)
      // Two nodes may have the same place and name.
      if (isNode && typeof taken?.value === 'number' && taken.value !== node.node_id) key += `#${node.node_id}`
      let row = rows.get(key)
      if (!row) {
        row = { label, value: `__container__${key}`, disabled: true, children: [] }
        rows.set(key, row)
        siblings.push(row)
      }
      if (isNode) {
        Object.assign(row, { value: node.node_id, disabled: false, label: node.holder_name ? `${label}（${node.holder_name}）` : label })
      }
      siblings = row.children
    }
  }
  return top
}

const firstOf = (list: readonly unknown[]) => list.map(textOf).find(Boolean) ?? ''
/** One trade, or the JSON text of several. */
const fromRaw = (types: unknown) => {
  const text = textOf(types)
  return text.startsWith('[') ? firstOf(readList<string>(text)) : text
}
const ownWorkType = ({ work_types, work_type }: EntryTargetNode) =>
  Array.isArray(work_types) ? firstOf(work_types) : fromRaw(work_types) || fromRaw(work_type)

/** For which trade a node stands; empty for none. */
export function targetWorkTypeOf(node: EntryTargetNode | undefined, nodes: readonly EntryTargetNode[]): string {
  if (!node) return ''
  const own = ownWorkType(node)
  if (isSet(node.is_new_class)) return own || stripClassSuffix(node.work_type ?? '')
  if (own) return own
  if (isNewGroup(node)) {
    const parent = nodes.find(({ node_id }) => node_id === (Number(node.class_id) || -node.node_id))
    return parent ? ownWorkType(parent) || stripClassSuffix(parent.name ?? '') : ''
  }
  if (node.level === 'group') {
    const above = segmentsOf(node).at(-2)
    if (!above) return ''
    const parent = nodes.find(({ level, name }) => level === 'class' && name === above)
    return (parent && ownWorkType(parent)) || stripClassSuffix(above)
  }
  return node.level === 'class' ? stripClassSuffix(node.name ?? '') : ''
}

export interface DefaultTarget {
  work_type: string
  node_id: number
}

/** Follows what the server proposes for each trade, except where the user has chosen. */
export function mergeDefaults(
  picks: readonly number[], nodes: readonly EntryTargetNode[], proposed: readonly DefaultTarget[],
  wanted: readonly string[], pinned: ReadonlySet<string>,
) {
  const nodeOf = (id: number) => nodes.find(({ node_id }) => node_id === id)
  const defaults = new Map<string, number>()
  for (const { work_type, node_id } of proposed) {
    const type = textOf(work_type)
    const node = nodeOf(Number(node_id))
    if (type && !defaults.has(type) && node) defaults.set(type, node.node_id)
  }

  const handled = new Set<string>()
  const merged: number[] = []
  for (const pick of picks) {
    const node = nodeOf(pick)
    if (!node) continue
    const type = targetWorkTypeOf(node, nodes)
    if (!type || pinned.has(type)) merged.push(pick)
    else if (!handled.has(type) && wanted.includes(type)) merged.push(defaults.get(type) ?? pick)
    if (type) handled.add(type)
  }
  for (const [type, id] of defaults) {
    if (!handled.has(type) && !pinned.has(type) && wanted.includes(type)) merged.push(id)
  }
  // One part of the organisation may take several trades.
  return [...new Set(merged)]
}

/** A trade has one target, and so have all nodes that stand for none. The company itself has one for all its new people. */
export function pickTarget(
  keys: readonly number[], tapped: number, isTicked: boolean, nodes: readonly EntryTargetNode[], isCompany: boolean,
) {
  const typeOf = (id: number) => (isCompany ? '' : targetWorkTypeOf(nodes.find(({ node_id }) => node_id === id), nodes))
  return isTicked ? keys.filter(key => key === tapped || typeOf(key) !== typeOf(tapped)) : [...keys]
}

/** What the form shows of the picks. */
export function pickedTargets(picks: readonly number[], nodes: readonly EntryTargetNode[], isCompany: boolean) {
  const teams = teamNames(nodes)
  const rows = picks.flatMap(id => {
    const node = nodes.find(({ node_id }) => node_id === id)
    if (!node) return []
    const segments = isCompany ? segmentsOf(node) : fromTeam(segmentsOf(node), teams)
    const place = segments.map(stripNewSuffix).join(BETWEEN)
    return [{ id, work_type: targetWorkTypeOf(node, nodes), label: node.holder_name ? `${place}（${node.holder_name}）` : place }]
  })
  return !isCompany && rows.some(({ work_type }) => work_type) ? rows.filter(({ work_type }) => work_type) : rows
}

function targetOf(node: EntryTargetNode): EntryTarget | undefined {
  const target: EntryTarget = { team_node_id: Number(node.team_id) || 0, org_node_id: 0, group_new: 0, class_id: 0, group_name: '' }
  const made: EntryTarget = { ...target, group_new: 1, group_name: stripNewSuffix(node.name ?? '') }
  if (isSet(node.is_new_class)) return { ...made, work_type: String(node.work_type ?? ''), anchor_id: Number(node.anchor_id) || 0 }
  if (isNewGroup(node)) return { ...made, class_id: Number(node.class_id) || -node.node_id }
  return node.node_id > 0 ? { ...target, org_node_id: node.node_id } : undefined
}

/** One target for each trade. */
export const buildTargetsPayload = (picks: readonly number[], nodes: readonly EntryTargetNode[]) => pickedTargets(picks, nodes, false)
  .filter(({ work_type }) => work_type)
  .flatMap(({ id }) => targetOf(nodes.find(({ node_id }) => node_id === id)!) ?? [])

/** The single target that older registration forms read. */
export function legacyTarget(picks: readonly number[], nodes: readonly EntryTargetNode[]) {
  const picked = picks.flatMap(id => nodes.find(({ node_id }) => node_id === id) ?? [])
  const node = picked.find(node => !targetWorkTypeOf(node, nodes)) ?? picked[0]
  const none = { target_org_node_id: 0, target_group_new: 0, target_team_node_id: 0 }
  if (!node) return none
  const team = { target_team_node_id: Number(node.team_id) || 0 }
  if (isNewGroup(node)) return { ...none, ...team, target_group_new: 1 }
  if (node.level === 'group') return { ...none, ...team, target_org_node_id: node.node_id }
  return { ...none, target_team_node_id: node.node_id }
}

/** Where the company's own new people go. */
export function companyDirectPick(picks: readonly number[], nodes: readonly EntryTargetNode[]) {
  const node = nodes.find(({ node_id }) => node_id === picks[0])
  const isNew = Boolean(node && (isSet(node.is_new_subordinate) || node.node_id < 0))
  return { target_direct_node_id: isNew ? 0 : node?.node_id ?? 0, target_new_subordinate: isNew ? 1 : 0 }
}
