import { addOnce } from '@/common/addOnce'
import { listOf, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { openPage } from '@/kit/pages'

/** A building, one of its floors, or a section of a floor. */
export interface BuildingNode {
  id: number
  name: string
  value: Numeric
  /** The key of its level. */
  ename: string
  level: number
  /** 1: there is more below it. */
  is_children?: Numeric
  /** 1: its work is done. */
  is_finish?: Numeric | boolean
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
const bodyPath = (parents: readonly BuildingNode[]) =>
  parents.map(({ name, value, ename }) => [name, value, ename].join(':')).join('|')

const namesOf = (nodes: readonly BuildingNode[], between: string) => nodes.map(({ name }) => name).join(between)

type TreePlace = Pick<AddSiblingContext, 'project_id' | 'majortype' | 'province_id'>

export const addSibling = (
  place: TreePlace,
  parents: readonly BuildingNode[],
  siblings: readonly BuildingNode[],
): AddSiblingContext => ({
  ...place,
  level: parents.length + 1,
  ...(parents.length > 0 && { present: namesOf(parents, '/'), cur_building_body: bodyPath(parents) }),
  levelStr: namesOf(siblings, '，'),
})

/** A line of a tree as far as it is unfolded: one of its nodes, or where the next one beside these is added. */
export interface TreeLine {
  /** From the building down. */
  parents: BuildingNode[]
  node?: BuildingNode
  siblings: readonly BuildingNode[]
}

/** Ids may be the same on different levels. */
export const pathOf = ({ parents, node }: TreeLine) => [...parents, node!].map(({ id }) => id).join('/')

export function unfold(
  siblings: readonly BuildingNode[], levels: readonly BodyLevel[], opened: ReadonlySet<string>, parents: BuildingNode[] = [],
): TreeLine[] {
  const lines = siblings.flatMap(node => {
    const line = { parents, node, siblings }
    return opened.has(pathOf(line)) ? [line, ...unfold(node.children ?? [], levels, opened, [...parents, node])] : [line]
  })
  return levels[parents.length] ? [{ parents, siblings }, ...lines] : lines
}

/** The server keeps several trees of a project's buildings. This is how `BuildingTree` reads one. */
export interface BuildingSource {
  /** The `name` is that of all levels together. */
  read: () => Promise<{ buildings: BuildingNode[]; levels: BodyLevel[]; name?: string }>
  /** With their sections. */
  listFloors: (building: BuildingNode) => Promise<BuildingNode[]>
}

/** And how it changes one. */
export interface EditableSource extends BuildingSource {
  /** Where the next part beside these is added. */
  openAdd: (parents: readonly BuildingNode[], siblings: readonly BuildingNode[]) => Promise<unknown>
  /** Absent where parts are called by their numbers. */
  rename?: (node: BuildingNode, name: string, levels: BodyLevel[]) => Promise<unknown>
  remove: (node: BuildingNode, levels: BodyLevel[], parents: readonly BuildingNode[]) => Promise<unknown>
}

/** Most trees grow on the same page; `place` is what a new part is told of its tree. */
export const growIn = (place: TreePlace): EditableSource['openAdd'] => (parents, siblings) =>
  openPage('/pages/project/edit/addBuilding', { addSibling: addSibling(place, parents, siblings) })

/** Of what the project consists. */
export const bodyOf = (project_id: Id): EditableSource => ({
  openAdd: growIn({ project_id }),

  async read() {
    interface Tree { body?: BuildingNode[]; nav?: BodyLevel[] }
    const { body, nav } = recordOf(await api.v2AppProjectBuildingAndFloorAndConstructParam<Tree>({ id: project_id }))
    return { buildings: body ?? [], levels: nav ?? [] }
  },
  listFloors: async ({ value }) =>
    listOf(await api.v2AppProjectAjaxBuildingAndFloorAndConstructParam<BuildingNode[]>({ project_id, value })),
  rename: ({ value, ename, id }, new_input_value, nav) =>
    api.v2AppProjectModifyProjectBody({ project_id, value, new_input_value, ename, nav, id }),
  remove: ({ value, ename, id }, nav) => api.v2AppProjectDelProjectBody({ project_id, value, ename, nav, id }),
})

/** What the server wants to know of a new node. */
export interface BodyInput {
  id: number
  name: string
  ename: string
  default_value?: string | null
  is_require: Numeric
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

/** Each tree is read in a way of its own, which the form doesn't know: the user looks there, or is asked. */
export const addPart = addOnce('部位', {
  toSend: (
    { project_id, majortype, level, cur_building_body, province_id }: AddSiblingContext, inputs: (BodyInput & { value: string })[],
  ) => ({
    ...Object.fromEntries(inputs.map(({ ename, value }) => [ename, value])),
    project_id,
    majortype,
    level,
    cur_building_body,
    regionID: province_id,
    region: '',
    majortypeArr: [],
  }),
  send: api.v2AppProjectBuildingFloorTypeStore,
})
