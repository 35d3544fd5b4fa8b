import { listIn, recordOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { p } from '@/common/p'
import { growIn, type BodyLevel, type BuildingNode, type EditableSource } from '@/features/project/buildings'
import { noParts, type PartSelection } from '@/features/project/parts'

type Answered = BuildingNode & { LayerNumber?: Answered[] | null; UnitNumber?: Answered[] | null }

/** Floors and sections without a name stand for buildings that have none. The server wants a lowest part back as it came. */
function withParts(given: Answered): BuildingNode {
  const { LayerNumber, UnitNumber, ...node } = given
  const children = listIn(LayerNumber ?? UnitNumber).filter(({ name }) => name).map(withParts)
  const id = Number(node.id)
  return children.length ? { ...node, id, is_children: 1, children } : { ...given, id, is_children: 0 }
}

/** The parts of a project that are archived under one of its types; they come all at once. */
export async function readPlaces(project_id: Id, majortype: Id) {
  interface Tree { body?: Answered[] | null; nav?: BodyLevel[] | null; body_cate_name?: string; position_name?: string }
  const answer = await api.v2AppProjectBuildingMajorType<Tree>({ project_id, majortype })
  const { body, nav, body_cate_name, position_name } = recordOf(answer)
  if (!body?.length) p.t(answer.message ?? '暂无数据')
  return { buildings: (body ?? []).map(withParts), levels: nav ?? [], partName: body_cate_name, axisName: position_name }
}

export const placesOf = (project_id: number, majortype: number): EditableSource => ({
  openAdd: growIn({ project_id, majortype }),
  read: () => readPlaces(project_id, majortype),
  listFloors: async ({ children = [] }) => children,
  rename: ({ level, id }, value) => api.v2AppProjectUpdateBuildingMajorType({ project_id, majortype, value, level, id }),
  remove: ({ level, value, id }) => api.v2AppProjectDestroyBuildingMajorType({ project_id, majortype, level, value, id }),
})

/** The first part that has nothing below it. */
export function firstLeaf([node]: readonly BuildingNode[], parents: BuildingNode[] = []): PartSelection {
  if (!node) return noParts
  return node.children?.length ? firstLeaf(node.children, [...parents, node]) : { parents, parts: [node] }
}

/** The units of a part, and between which axes of the drawings each of them lies. */
export async function readAxes(proid: Id, majortype: Id, part: BuildingNode) {
  interface Unit { name: string }
  const { unitnumber } = recordOf(await api.v2AppProjectGetposition<{ unitnumber?: Unit[] | null }>({ proid, majortype, body_data: part }))
  const units = unitnumber ?? []
  interface Stored { AxisPos?: string; items?: { AxisPos: string }[] | null }
  const { data } = await api.v2AppProjectGetconst<Stored | null>({ proid, unitnumber: units })
  return {
    text: data?.AxisPos ?? '',
    units: units.map((unit, index) => ({ unit, name: unit.name, axis: data?.items?.[index]?.AxisPos ?? '' })),
  }
}
export type Axes = Awaited<ReturnType<typeof readAxes>>

export const saveAxes = (proid: Id, units: Axes['units']) => api.v2AppProjectAddconst({
  proid, unitnumber: units.map(({ unit }) => unit), unitnumbername: units.map(({ axis }) => axis.trim()),
})
