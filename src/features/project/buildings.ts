import { listOf, recordOf } from '@/common/answers'
import { api } from '@/common/api'
import { addOnce } from '@/common/saving'

type Id = number | string

/** A building, one of its floors, or a section of a floor. */
export interface BuildingNode {
  id: number
  name: string
  value: number | string
  /** The key of its level. */
  ename: string
  level: number
  /** 1: there is more below it. */
  is_children?: number | string
  children?: BuildingNode[]
}

/** What is told of each level of a tree, from the buildings down. */
export interface BodyLevel {
  /** The word for one node. */
  unit: string
  [field: string]: unknown
}

/** Under what a new node comes, and what stands there already. */
export interface AddSiblingContext {
  project_id: Id
  majortype?: number
  province_id?: Id
  level: number
  present?: string
  cur_building_body?: string
  levelStr?: string
}

/** How the server is told of a node's place. */
export const bodyPath = (parents: readonly BuildingNode[]) =>
  parents.map(({ name, value, ename }) => [name, value, ename].join(':')).join('|')

const namesOf = (nodes: readonly BuildingNode[], between: string) => nodes.map(({ name }) => name).join(between)

export const addSibling = (
  place: Pick<AddSiblingContext, 'project_id' | 'majortype' | 'province_id'>,
  parents: readonly BuildingNode[],
  siblings: readonly BuildingNode[],
): AddSiblingContext => ({
  ...place,
  level: parents.length + 1,
  ...(parents.length > 0 && { present: namesOf(parents, '/'), cur_building_body: bodyPath(parents) }),
  levelStr: namesOf(siblings, '，'),
})

export async function readBuildings(id: Id) {
  interface Tree { body?: BuildingNode[]; nav?: BodyLevel[] }
  const { body, nav } = recordOf(await api.v2AppProjectBuildingAndFloorAndConstructParam<Tree>({ id }))
  return { buildings: body ?? [], levels: nav ?? [] }
}

/** With their sections. */
export const listFloors = async (project_id: Id, { value }: BuildingNode) =>
  listOf(await api.v2AppProjectAjaxBuildingAndFloorAndConstructParam<BuildingNode[]>({ project_id, value }))

export const renamePart = (project_id: Id, { value, ename, id }: BuildingNode, nav: BodyLevel[], new_input_value: string) =>
  api.v2AppProjectModifyProjectBody({ project_id, value, new_input_value, ename, nav, id })

export const removePart = (project_id: Id, { value, ename, id }: BuildingNode, nav: BodyLevel[]) =>
  api.v2AppProjectDelProjectBody({ project_id, value, ename, nav, id })

/** What the server wants to know of a new node. */
export interface BodyInput {
  id: number
  name: string
  ename: string
  default_value?: string | null
  is_require: number | string
  placeholder?: string
  /** Examples. */
  tag?: string[] | null
}

export async function readInputs({ project_id, majortype, level, cur_building_body, province_id }: AddSiblingContext) {
  const asked = { project_id, majortype, level, cur_building_body, province_id }
  const { building_body: inputs } = recordOf(await api.v2AppProjectBuildingBodySort<{ building_body?: BodyInput[] }>(asked))
  if (!inputs?.length) throw new Error('服务器没有返回填写项')
  return inputs.map(input => ({ ...input, value: input.default_value ?? '' }))
}

export const addPart = addOnce((
  { project_id, majortype, level, cur_building_body, province_id }: AddSiblingContext,
  inputs: (BodyInput & { value: string })[],
) => api.v2AppProjectBuildingFloorTypeStore({
  ...Object.fromEntries(inputs.map(({ ename, value }) => [ename, value])),
  project_id,
  majortype,
  level,
  cur_building_body,
  regionID: province_id,
  region: '',
  majortypeArr: [],
}))
