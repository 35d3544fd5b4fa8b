import { isGiven, listOf, settingsOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { walk } from '@/common/tree'
import { windText, type Units, type Wind } from './weather'

interface JournalProject {
  id: number
  name: string
  /** 0 stands for the company itself. */
  kind: '公司' | '项目'
  units: Units
}

interface ProjectRow {
  ID?: Id | null
  id?: Id | null
  Name?: string
  name?: string
  units?: Units | []
}

type ProjectsAnswer = ProjectRow[] | { company?: ProjectRow | null; projects?: ProjectRow[]; list?: ProjectRow[] } | null

/** What a journal can be about: the company, where it is offered, and its projects. */
export async function listJournalProjects(): Promise<JournalProject[]> {
  const { data } = await api.worklogprojectoptions<ProjectsAnswer>()
  const rows = Array.isArray(data) ? data : [data?.company ?? [], data?.projects ?? data?.list ?? []].flat()
  return rows.flatMap(({ ID, id = '', Name, name = '', units }) => {
    const key = isGiven(ID) ? ID : id
    const label = Name || name
    if (!isGiven(key) || !label || Number.isNaN(Number(key))) return []
    const isProject = Number(key) > 0
    const own = isProject && units && !Array.isArray(units) ? units : {}
    return [{ id: Number(key), name: label, kind: isProject ? '项目' : '公司', units: own }]
  })
}

interface TeamRow {
  id: Id
  name?: string
  path?: string
  selectable?: boolean
  children?: TeamRow[]
}

interface TeamsAnswer {
  tree: TeamRow[]
  default_team_node_id?: Id
}

/** A department or team of a project's tree; only teams can be chosen. */
export interface TeamNode {
  label: string
  value: number
  path: string
  disabled: boolean
  /** Chosen unless somebody says otherwise. */
  isUsual: boolean
  children: TeamNode[]
}

/** The company has no teams. */
export async function listTeams(projectId: number | ''): Promise<TeamNode[]> {
  if (!(Number(projectId) > 0)) return []
  const { tree, default_team_node_id } = settingsOf(await api.worklogteamoptions<TeamsAnswer>({ project_id: projectId }))
  const grow = ({ id, name, path, selectable, children }: TeamRow): TeamNode => ({
    label: name || path || '',
    value: Number(id),
    path: path || name || '',
    disabled: selectable === false,
    isUsual: Number(id) === Number(default_team_node_id),
    children: (children ?? []).map(grow),
  })
  return (tree ?? []).map(grow)
}

export const selectableTeams = (tree: readonly TeamNode[]) =>
  [...walk(tree as TeamNode[])].map(({ node }) => node).filter(({ value, disabled }) => value > 0 && !disabled)

export const listWeathers = async () =>
  listOf(await api.workloggetweatherlist<{ Name: string }[]>()).map(({ Name: name }) => ({ name }))

export const listWinds = async () => listOf(await api.workloggetwind<Wind[]>()).map(wind => ({ name: windText(wind) }))
