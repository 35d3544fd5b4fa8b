import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { isSet, settingsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { latest } from '@/common/latest'
import type { TreeKey } from '@/components/tree/treeNode'
import { readList } from '@/features/siteEntry/siteCode'
import { log } from '@/kit/log'
import { ofCompany, type QuickEntryProject } from './context'
import {
  buildOrgTree, buildTargetsPayload, companyDirectPick, legacyTarget, mergeDefaults, pickedTargets, pickTarget, targetWorkTypeOf,
  type DefaultTarget, type EntryTargetNode,
} from './targets'

interface EntryOrgPreview {
  project_id?: Id
  position_name?: string
  org_type?: string
  applied?: unknown
  teams?: EntryTargetNode[]
  default_targets?: DefaultTarget[]
  /** 1: somebody above the teams chooses one. */
  a_outside_team?: Numeric
  position_options?: string[]
  direct_nodes?: EntryTargetNode[]
}

interface Wanted {
  companyId: number
  project?: QuickEntryProject
  templateId: number
  position: string
  workTypes: readonly string[]
  /** The first trade of the template. */
  workType: string
}

/** Where in the organisation new workers will stand: as the server proposes, or as the user picks. */
export function useTargets(wanted: Ref<Wanted>, visits: Ref<number>) {
  const preview = shallowRef<EntryOrgPreview>({})
  const nodes = shallowRef<readonly EntryTargetNode[]>([])
  const picks = shallowRef<number[]>([])
  /** Trades whose target the user has chosen. */
  let pinned = new Set<string>()
  /** The company's own positions. They stay while somebody has yet to type another one. */
  const positions = shallowRef<string[]>([])
  const isAsking = shallowRef(false)
  /** Without an answer to what the form says now a code sends nobody to a team. */
  const hasFailed = shallowRef(false)
  let answered = ''
  const turns = latest()

  const isCompany = computed(() => preview.value.org_type === 'company')
  const question = () => JSON.stringify({ ...wanted.value, project: wanted.value.project?.project_id })

  function forget() {
    hasFailed.value = false
    answered = ''
    preview.value = {}
    nodes.value = []
    picks.value = []
    pinned = new Set()
  }

  function paramsOf({ companyId, project, position, workTypes, workType }: Wanted) {
    const { project_id, leader } = project!
    const targets = project_id ? buildTargetsPayload(picks.value, nodes.value) : []
    const given = project_id ? legacyTarget(picks.value, nodes.value) : companyDirectPick(picks.value, nodes.value)
    return {
      project_id,
      position_name: position,
      work_type: workType,
      ...Object.fromEntries(Object.entries(given).filter(([, id]) => id > 0)),
      ...(targets.length && { targets: JSON.stringify(targets) }),
      ...(workTypes.length && { work_types: JSON.stringify(workTypes) }),
      ...ofCompany(companyId),
      ...(Number(leader?.person_id) > 0 && { leader_person_id: leader!.person_id }),
    }
  }

  async function load(isCurrent: () => boolean) {
    const { project, position, workTypes } = wanted.value
    if (!project || !position) return forget()
    // At a later visit what is known holds on.
    const isSilent = answered === question()
    const answer = await api.quickEntryOrgPreview<EntryOrgPreview>(paramsOf(wanted.value), { isSilent }).then(settingsOf, error => {
      log.error('[quickEntry] org-preview 处理失败', error)
    })
    if (!isCurrent()) return
    hasFailed.value = !answer && !isSilent
    if (!answer) return
    answered = question()
    if (Number(answer.project_id) !== project.project_id || (answer.position_name ?? '') !== position) return
    preview.value = answer
    positions.value = (isCompany.value && answer.position_options) || []
    const offered = readList(isCompany.value ? answer.direct_nodes : answer.teams)
    nodes.value = offered.map(node => ({ ...node, node_id: Number(node.node_id) }))
    picks.value = follow(answer, workTypes)
  }

  function follow({ org_type, default_targets, a_outside_team }: EntryOrgPreview, workTypes: readonly string[]) {
    const there = picks.value.filter(pick => nodes.value.some(({ node_id }) => node_id === pick))
    const instead = (node?: EntryTargetNode) => (node ? [node.node_id] : [])
    if (org_type === 'company') {
      return there.length ? there : instead(nodes.value.find(({ is_new_subordinate }) => isSet(is_new_subordinate)))
    }
    const merged = default_targets ? mergeDefaults(there, nodes.value, default_targets, workTypes, pinned) : there
    if (merged.length || !isSet(a_outside_team)) return merged
    return instead(nodes.value.find(({ level }) => level === 'team') ?? nodes.value[0])
  }

  // Nobody may be sent to a team of the project before.
  watch(() => wanted.value.project?.project_id, forget)
  // Other trades are placed anew.
  watch(() => JSON.stringify([wanted.value.templateId, wanted.value.workTypes]), () => { pinned = new Set() })

  const ticks = ref(0)
  watch([question, ticks, visits], (_now, _before, onCleanup) => {
    const isCurrent = turns.start()
    isAsking.value = true
    const timer = setTimeout(() => load(isCurrent).finally(() => { if (isCurrent()) isAsking.value = false }), 300)
    onCleanup(() => clearTimeout(timer))
  }, { immediate: true })

  return {
    nodes,
    picks,
    preview,
    positions,
    isAsking,
    hasFailed,
    isCompany,
    /** The nodes whose exams count. */
    nodeIds: computed(() => {
      const { target_org_node_id, target_team_node_id } = legacyTarget(picks.value, nodes.value)
      return [...new Set([...picks.value, target_org_node_id, target_team_node_id])].filter(id => id > 0)
    }),
    tree: computed(() => buildOrgTree(nodes.value)),
    shown: computed(() => pickedTargets(picks.value, nodes.value, isCompany.value)),

    retry() { ticks.value++ },
    tick(keys: readonly TreeKey[], tapped: TreeKey, isTicked: boolean) {
      const numbers = keys.map(Number).filter(Boolean)
      const id = Number(tapped)
      if (id) pinned.add(targetWorkTypeOf(nodes.value.find(({ node_id }) => node_id === id), nodes.value))
      picks.value = id ? pickTarget(numbers, id, isTicked, nodes.value, isCompany.value) : numbers
      ticks.value++
    },
  }
}
