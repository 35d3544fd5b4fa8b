import { numbered, recordOf, settingsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { companyId, storedUser, type UserRecord } from '@/features/account/userRecord'
import { storage } from '@/kit/storage'

interface PlanProject {
  project_id: number
  name: string
}

export interface PlanNode {
  node_id: number
  pid: number
  name: string
}

/** One paper for one trade, or for everybody else. */
export interface PlanRow {
  paper_id?: number
  paper_name?: string
  pass_score?: Numeric
  total_score?: Numeric
  source?: string
  force_entered_exam?: Numeric
  force_scope_node_id?: Id
  is_generic?: Numeric
  work_type_id?: Id | null
  work_type_name?: string
}

/** A paper with all that it is for. */
export interface PaperGroup extends Pick<PlanRow, 'paper_name' | 'pass_score' | 'total_score' | 'source'> {
  paper_id: number
  isForced: boolean
  forcedNodeId: number
  isGeneric: boolean
  workTypes: { id: Id; name: string }[]
}

export function paperGroups(rows: readonly PlanRow[]): PaperGroup[] {
  const groups = new Map<number, PaperGroup>()
  for (const row of rows) {
    const id = Number(row.paper_id)
    if (!id) continue
    const group = groups.get(id) ?? {
      paper_id: id,
      paper_name: row.paper_name,
      pass_score: row.pass_score,
      total_score: row.total_score,
      source: row.source,
      isForced: Number(row.force_entered_exam) === 1,
      forcedNodeId: Number(row.force_scope_node_id) || 0,
      isGeneric: false,
      workTypes: [],
    }
    groups.set(id, group)
    const { work_type_id: typeId, work_type_name: name = '' } = row
    if (Number(row.is_generic) === 1) group.isGeneric = true
    else if (typeId && !group.workTypes.some(({ id }) => String(id) === String(typeId))) group.workTypes.push({ id: typeId, name })
  }
  return [...groups.values()]
}

/** What can be changed of a paper in a plan. */
export const purposeOf = ({ workTypes, isForced, forcedNodeId }: PaperGroup) =>
  ({ workTypeIds: workTypes.map(({ id }) => id), isForced, nodeId: forcedNodeId })
export type PaperPurpose = ReturnType<typeof purposeOf>

export const sourceText = ({ source }: PaperGroup) => ({ platform: '平台通用', company: '公司曾用' })[source ?? ''] ?? '本项目'

function identity() {
  const user: Partial<UserRecord> = storedUser() ?? {}
  return { company_id: companyId(user) || 0, identities_id: user.org_identities_id ?? 0 }
}

const lastProjectKey = () => {
  const { company_id, identities_id } = identity()
  return `entry_safety_last_project_${company_id}_${identities_id}`
}

interface PlanAnswer {
  project_list?: PlanProject[]
  work_type_list?: { id: number; name: string }[]
  node_list?: PlanNode[]
  plan?: PlanRow[]
}

const ask = async (project_id: number) => recordOf(await api.examEntryPlanList<PlanAnswer>({ ...identity(), project_id }))

/** The plan of a project, or of the one that was managed last; the first, when there is none of these. */
export async function readPlan(wanted?: number) {
  const asked = wanted ?? (Number(storage.get(lastProjectKey())) || 0)
  const first = await ask(asked)
  const projects = (first.project_list ?? []).map(project => ({ ...project, project_id: Number(project.project_id) }))
  const projectId = projects.some(({ project_id }) => project_id === asked) ? asked : projects[0]?.project_id ?? 0
  const answer = !projectId || projectId === asked ? first : await ask(projectId)
  if (projectId) storage.set(lastProjectKey(), projectId)
  return {
    projects,
    projectId,
    workTypes: answer.work_type_list ?? first.work_type_list ?? [],
    nodes: (answer.node_list ?? []).map(node => ({ ...node, node_id: Number(node.node_id) })),
    rows: projectId ? answer.plan ?? [] : [],
  }
}

/** What a paper is for by now; nothing where the plan hasn't got it any more. */
export async function readPurpose(project_id: number, paperId: number) {
  const paper = paperGroups((await ask(project_id)).plan ?? []).find(({ paper_id }) => paper_id === paperId)
  return paper && purposeOf(paper)
}

export interface PlanChoice {
  paperId: number
  workTypeIds: Id[]
  /** Only for a paper that the plan has already: whether staff must pass it too, and within what. */
  forced?: { isForced: boolean; nodeId: number }
}

export async function savePlan(project_id: number, { paperId, workTypeIds, forced }: PlanChoice) {
  const answer = await api.examEntryPlanSave<PlanAnswer>({
    ...identity(),
    project_id,
    paper_id: paperId,
    work_type_ids: workTypeIds.join(),
    ...(forced && { force_entered_exam: forced.isForced ? 1 : 0, force_scope_node_id: forced.nodeId }),
  })
  return { message: answer.message || '配置成功', rows: settingsOf(answer).plan ?? [] }
}

export async function deletePaper(project_id: number, paper_id: number) {
  const answer = await api.examEntryPlanPaperDelete<PlanAnswer>({ ...identity(), project_id, paper_id })
  return { message: answer.message || '已删除', rows: settingsOf(answer).plan ?? [] }
}

interface SourcePaper {
  id: number
  name: string
  project_name?: string
  pass_score?: Numeric
  in_current_project?: Numeric
}

/** The popup asks with the company under its older name only. */
const popupIdentity = () => ({ ...identity(), company_id: storedUser()?.GroupID ?? 0 })

export async function readSources(project_id: number) {
  const answer = recordOf(await api.examEntryPlanSourceList<Record<'platform' | 'company', SourcePaper[] | undefined>>({
    ...popupIdentity(), project_id,
  }))
  return {
    platform: numbered(answer.platform),
    company: numbered(answer.company).filter(({ in_current_project }) => !Number(in_current_project)),
  }
}

export const isScore = (text: string) => /^\d+(\.\d+)?$/.test(text)

/** What goes up with the file of a new paper. */
export const paperForm = (project_id: number, paper: { name: string; passScore: string; workTypeIds: Id[] }) => ({
  company_id: popupIdentity().company_id,
  project_id,
  name: paper.name.trim(),
  work_type_ids: paper.workTypeIds.join(),
  pass_score: paper.passScore,
})
