import { isSet } from '@/common/answers'
import type { BodyLevel, BuildingNode, TreeLine } from './buildings'

/** What is chosen of a tree. All of it lies in the same building, or on the same floor. */
export interface PartSelection {
  /** From the building down; whole buildings have none. */
  parents: readonly BuildingNode[]
  /** In the order in which they were ticked. */
  parts: readonly BuildingNode[]
}

export const noParts: PartSelection = { parents: [], parts: [] }

/** Which lines of a tree can be chosen; the others only lead to them. */
export type Choosable = (line: TreeLine, levels: readonly BodyLevel[]) => boolean

export const lowestParts: Choosable = ({ parents }, { length }) => (length === 2 || length === 3) && parents.length === length - 1
export const childlessParts: Choosable = ({ parents, node }) => parents.length === 2 || !isSet(node!.is_children)

const isBeside = ({ parents }: PartSelection, line: TreeLine) =>
  parents.length === line.parents.length && parents.every(({ id }, depth) => id === line.parents[depth]!.id)

export const isChosen = (chosen: PartSelection, line: TreeLine) =>
  isBeside(chosen, line) && chosen.parts.some(({ id }) => id === line.node!.id)

/** Ticks a part or takes its tick away; nothing comes of one that lies elsewhere than the others. */
export function turnPart(chosen: PartSelection, line: TreeLine): PartSelection | undefined {
  const node = line.node!
  if (!chosen.parts.length) return { parents: line.parents, parts: [node] }
  if (!isBeside(chosen, line)) return undefined
  const others = chosen.parts.filter(({ id }) => id !== node.id)
  if (!others.length) return noParts
  return { parents: line.parents, parts: others.length < chosen.parts.length ? others : [...others, node] }
}

/** Finds parts again in a tree that may have changed since. What is gone isn't chosen any more. */
export function findParts(
  buildings: readonly BuildingNode[], by: 'id' | 'name', path: readonly BuildingNode[typeof by][], ids: readonly number[],
): PartSelection {
  const parents: BuildingNode[] = []
  let siblings = buildings
  for (const key of path) {
    const parent = siblings.find(node => node[by] === key)
    if (!parent) return noParts
    parents.push(parent)
    siblings = parent.children ?? []
  }
  const parts = siblings.filter(({ id }) => ids.includes(id))
  return parts.length ? { parents, parts } : noParts
}

/** Parts whose numbers follow each other, then one by one those that have no number. */
function runsOf(parts: readonly BuildingNode[]) {
  const numberOf = ({ value }: BuildingNode) => Number(value)
  const hasNumber = (part: BuildingNode) => Number.isFinite(numberOf(part))
  const runs: BuildingNode[][] = []
  for (const part of parts.filter(hasNumber).sort((one, other) => numberOf(one) - numberOf(other))) {
    const run = runs[runs.length - 1]
    if (run && numberOf(part) - numberOf(run[run.length - 1]!) <= 1) run.push(part)
    else runs.push([part])
  }
  return [...runs, ...parts.filter(part => !hasNumber(part)).map(part => [part])]
}

/** The parts by themselves, as in `1层至3层、5层`. */
export const partsText = (parts: readonly BuildingNode[]) => runsOf(parts)
  .map(run => (run.length > 1 ? `${run[0]!.name}至${run[run.length - 1]!.name}` : run[0]!.name)).join('、')

/** The parts with what they lie in, as in `1号楼/1层至3层、5层`. */
export const partsName = ({ parents, parts }: PartSelection) => [...parents.map(({ name }) => name), partsText(parts)].join('/')
