/*
 * Keeps the buildings, floors and sections of all projects in one flat list,
 * `state.buildingNodes`, linked by `parentId`. A request first gets its project through
 * `seenProject` or `editedProject`; the project's file then supplies the levels that decide how
 * deep its tree goes and how nodes are named. Whole buildings come from `plant`, single parts from
 * `grow`, and callers compare siblings before they store, so that no two share a value.
 */
import { post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { bodyCategories, type BodyField, type Level } from './projectCodes'
import { editedProject, fileOf, seenProject, type ProjectFile } from './projectFiles'

declare module '../../state' {
  interface State { buildingNodes: BuildingNode[] }
}

/** A building, one of its floors, or a section of a floor. */
export interface BuildingNode {
  id: number
  projectId: number
  /** 0 for a building. */
  parentId: number
  /**
   * 1 for a building and one more than the parent's below that; it picks the row of the project's
   * levels.
   */
  level: number
  /** What was typed: a number, or a name of its own. */
  value: string
  /** Of a building that is archived there, and so can be accepted. */
  regionId?: number
}

export const buildings: Feature = {
  tables: ['buildingNodes'],

  seed(state, { housing, tunnel }) {
    // Where the project has three levels, this makes 2 buildings, each with the floors -1, 1, 2
    // and 3, and 2 sections on every floor.
    plant(state, fileOf(state, housing), { building: '1-2', floor: '3', underground: '1', section: '2' })
    plant(state, fileOf(state, tunnel), { building: '1-2', floor: '3' })
    for (const node of state.buildingNodes) if (!node.parentId) node.regionId = fileOf(state, { id: node.projectId }).regionId
  },

  operations: [
    post('v2/app/project/buildingAndFloorAndConstructParam', call => {
      const project = seenProject(call, 'id')
      const file = fileOf(call.state, project)
      return {
        body: below(call.state, file.id).map(node => show(call.state, file, node)),
        nav: file.levels,
        nav_name: levelNames(file),
        name: project.name,
        json_content: '',
      }
    }),

    post('v2/app/project/ajaxBuildingAndFloorAndConstructParam', call => {
      const { state, params } = call
      const file = fileOf(state, seenProject(call))
      const building = below(state, file.id).find(({ value }) => value === params.text('value'))
      if (!building) throw new Refusal('部位不存在')
      return below(state, file.id, building.id).map(floor => ({
        ...show(state, file, floor),
        children: below(state, file.id, floor.id).map(section => show(state, file, section)),
      }))
    }),

    post('v2/app/project/modifyProjectBody', call => {
      const { state, params } = call
      const file = fileOf(state, editedProject(call))
      renameNode(state, file, nodeIn(call, file), params.text('new_input_value', ''))
    }),

    post('v2/app/project/delProjectBody', call => {
      const file = fileOf(call.state, editedProject(call))
      remove(call.state, nodeIn(call, file))
    }),

    post('v2/app/project/buildingBodySort', call => {
      const file = fileOf(call.state, seenProject(call))
      return { building_body: fieldsOf(file, call.params.number('level')), majortype_name: '' }
    }),

    post('v2/app/projectBuildingFloorType/store', call => {
      const { state, params } = call
      const file = fileOf(state, editedProject(call))
      const level = params.number('level')
      const typed = Object.fromEntries(fieldsOf(file, level).map(({ name, ename, is_require }) => {
        const text = params.text(ename, '')
        // A text of commas and blanks alone yields no pieces, so it counts as empty here.
        if (is_require && !numbersIn(text).length) throw new Refusal(`请输入${name}`)
        return [ename, text]
      }))
      const parent = parentIn(state, file, valuesIn(params.text('cur_building_body', '')))
      // Sections at level 3 need a path that ends in a floor, level 2. An empty path has no
      // parent, counts as 0 and so fits level 1 alone.
      if ((parent?.level ?? 0) !== level - 1) throw new Refusal('上级部位不存在')
      // A building brings its floors and sections with it; deeper levels add just the typed
      // values. A region of 0 is stored as none.
      if (level === 1) return void plant(state, file, typed, params.number('regionID', 0) || undefined)
      for (const value of newIn(state, file, typed[levelOf(file, level).ename], parent)) grow(state, file, value, parent)
    }),

    /** Takes the lowest level from the whole project. */
    post('v2/app/project/destroyNav', call => {
      const { state, params } = call
      const file = fileOf(state, editedProject(call))
      const lowest = file.levels.at(-1)!
      if (file.levels.length === 1) throw new Refusal('不可删除父级')
      if (lowest.ename !== params.text('nav') || lowest.level !== params.number('level')) throw new Refusal('不可跨级删除')
      // Assigns a shorter copy, so whoever else holds the old array keeps all its levels.
      file.levels = file.levels.slice(0, -1)
      // Level numbers grow downwards, so this drops the nodes of the lowest level and leaves their
      // parents and other projects alone.
      state.buildingNodes = state.buildingNodes.filter(({ projectId, level }) => projectId !== file.id || level < lowest.level)
    }),
  ],
}

/** In the order in which they stand above each other, or came. */
export const below = (state: State, projectId: number, parentId = 0) => {
  const nodes = state.buildingNodes.filter(node => node.projectId === projectId && node.parentId === parentId)
  // Sorts the copy that `filter` made, not the state. Numbers put -1 before 1 and 2 before 10; a
  // single value such as `A` keeps all siblings in the order in which they were added.
  return nodes.some(({ value }) => Number.isNaN(Number(value))) ? nodes : nodes.sort((a, b) => Number(a.value) - Number(b.value))
}

/** Only then can it be accepted. */
export const isArchived = (state: State, { id }: { id: number }) =>
  state.buildingNodes.some(({ projectId, regionId }) => projectId === id && regionId)

export const levelNames = ({ levels }: ProjectFile) => levels.map(({ name }) => name).join('/')

/**
 * The refusal also keeps `grow` from going deeper than the project's levels.
 */
const levelOf = ({ levels }: ProjectFile, level: number) => {
  const found = levels.find(row => row.level === level)
  if (!found) throw new Refusal('该项目没有此层级')
  return found
}

/**
 * For the unit 楼层, `-2` becomes 地下2层, `3` becomes 3层 and `1000` becomes 屋面层. A value that isn't a
 * number is shown as typed.
 */
function nameOf({ value }: BuildingNode, { unit }: Level) {
  const number = Number(value)
  if (Number.isNaN(number)) return value
  if (unit === '楼号') return `${value}号楼`
  if (unit !== '楼层') return `${value}${unit}`
  return number === 1000 ? '屋面层' : number < 0 ? `地下${-number}层` : `${value}层`
}

export const show = (state: State, file: ProjectFile, node: BuildingNode) => ({
  id: node.id,
  name: nameOf(node, levelOf(file, node.level)),
  value: node.value,
  ename: levelOf(file, node.level).ename,
  level: node.level,
  is_children: state.buildingNodes.some(({ parentId }) => parentId === node.id) ? 1 : 0,
})

/** The part that a request names. */
export const nodeIn = ({ state, params }: MemberCall, file: ProjectFile, name = 'id') => nodeOf(state, file, params.number(name))

export function nodeOf(state: State, file: ProjectFile, id: number) {
  // The id is looked up among the nodes of all projects, hence the comparison that follows.
  const node = one(state.buildingNodes, id)
  if (node.projectId !== file.id) throw new Refusal('部位不存在')
  return node
}

/** The values in a path like `1号楼:1:building|3层:3:floor`. */
const valuesIn = (path: string) => path.split('|').filter(Boolean).map(piece => piece.split(':')[1])

/** The last node on the way that these values lead from a building down. */
function parentIn(state: State, file: ProjectFile, values: readonly (string | undefined)[]) {
  // While this is undefined, `below` falls back to parent 0 and searches the buildings. The values
  // `1` and `3` thus find building 1, then floor 3 among its children. Without values it stays
  // undefined, which stands for the project itself.
  let parent: BuildingNode | undefined
  for (const value of values) {
    parent = below(state, file.id, parent?.id).find(node => node.value === value)
    if (!parent) throw new Refusal('上级部位不存在')
  }
  return parent
}

export function renameNode(state: State, file: ProjectFile, node: BuildingNode, name: string) {
  const value = checked(name, levelOf(file, node.level))
  // The node is left out of the comparison, so it can be saved again under its own name.
  if (below(state, file.id, node.parentId).some(other => other !== node && other.value === value)) throw new Refusal('该名称已存在')
  node.value = value
}

/**
 * Takes the text as one value: `1-3` stays `1-3` here, where `numbersIn` would make three of it.
 */
function checked(text: string, { name }: Level) {
  const value = text.trim()
  if (!value) throw new Refusal(`请输入${name}`)
  mustFitPath(value)
  return value
}

/**
 * `valuesIn` splits paths at these signs, so a node whose value held one could not be found again
 * by its path.
 */
function mustFitPath(value: string) {
  if (/[:|]/.test(value)) throw new Refusal('名称不能包含“:”和“|”')
}

function mustDiffer(values: string[]) {
  const twice = values.find((value, index) => values.indexOf(value) < index)
  if (twice) throw new Refusal(`“${twice}”已存在`)
}

/** What is typed to stand beside the others; all of it, or the request is refused before anything stands. */
function newIn(state: State, file: ProjectFile, typed = '', parent?: BuildingNode) {
  const values = numbersIn(typed)
  // Siblings and typed values are compared in one list, so `1-3，2` is refused even in an empty
  // project.
  mustDiffer([...below(state, file.id, parent?.id).map(({ value }) => value), ...values])
  return values
}

/**
 * Doesn't look for a sibling of the same value; callers have to rule that out first.
 */
const grow = (state: State, file: ProjectFile, value: string, parent?: BuildingNode) => state.add(state.buildingNodes, {
  projectId: file.id, parentId: parent?.id ?? 0, level: levelOf(file, (parent?.level ?? 0) + 1).level, value,
})

/** Grows one part, below those that the request names. */
export function addNumber(call: MemberCall, ...parents: string[]) {
  // `parents` holds names of parameters, ordered from the building down. Their number sets the
  // level of the new part: none grows a building, two grow a section.
  const { state, params } = call
  const project = fileOf(state, seenProject(call, 'proid'))
  const parent = parentIn(state, project, parents.map(name => params.text(name)))
  const value = checked(params.text('number'), levelOf(project, parents.length + 1))
  mustDiffer([...below(state, project.id, parent?.id).map(({ value }) => value), value])
  grow(state, project, value, parent)
}

export function remove(state: State, node: BuildingNode) {
  // Children go first, over a filtered copy that the splicing doesn't disturb. The node's own
  // place is looked up afterwards, because their removal may have shifted it.
  for (const child of state.buildingNodes.filter(({ parentId }) => parentId === node.id)) remove(state, child)
  state.buildingNodes.splice(state.buildingNodes.indexOf(node), 1)
}

/**
 * Limits a single range as well as a typed count of floors or sections.
 */
const MOST = 200

/** What “1-3，5” names; a text without numbers names itself. */
function numbersIn(text: string) {
  const pieces = text.split(/[,，、]/).map(piece => piece.trim()).filter(Boolean)
  return pieces.flatMap(piece => {
    const [, from, to] = /^(\d+)\s*-\s*(\d+)$/.exec(piece) ?? []
    // A single number lands here too and is kept as typed. `from` is a text, so a range that
    // starts at `0` still passes on.
    if (!from) {
      mustFitPath(piece)
      return [piece]
    }
    // `1-3` counts 3 and gives `1`, `2`, `3`; `5-3` counts -1 and is refused, as is `1-201`.
    const count = Number(to) - Number(from) + 1
    if (count < 1 || count > MOST) throw new Refusal(`“${piece}”填写有误`)
    return Array.from({ length: count }, (_, index) => String(Number(from) + index))
  })
}

/**
 * Turns `3` into 1, 2, 3 and an empty text into nothing; fractions, negative numbers and words are
 * refused.
 */
function countIn(text = '') {
  const count = Number(text || 0)
  if (!Number.isInteger(count) || count < 0 || count > MOST) throw new Refusal(`“${text}”填写有误`)
  return Array.from({ length: count }, (_, index) => index + 1)
}

const fieldsOf = (file: ProjectFile, level: number): (BodyField & { default_value: string })[] => {
  const { ename, name } = levelOf(file, level)
  const { fields } = one(bodyCategories, file.bodyId)
  // A new building is asked for its number and its counts of floors. A deeper level is asked for
  // its own values alone, under the level's name, always required, and with the hints of the first
  // field because ranges are allowed there.
  const asked = level === 1
    ? fields.filter(({ ename }) => ename !== 'section')
    : [{ ...fields.find(field => field.ename === ename)!, name, is_require: 1, placeholder: '例如：1-3，5', tag: fields[0]!.tag }]
  return asked.map(field => ({ ...field, default_value: '' }))
}

type Typed = Partial<Record<string, string>>

/**
 * 2 underground and 3 above give -2, -1, 1, 2, 3; there is no floor 0.
 */
const floorsIn = ({ underground, floor }: Typed) =>
  [...countIn(underground).map(number => -number).reverse(), ...countIn(floor)]

/** Refuses works that can't be built, or not together. */
export function checkWorks(works: Typed[]) {
  // The first two calls serve only to refuse bad counts. Building values of all works are then
  // compared together, so `1-2` in one and `2` in another clash. Nothing is stored.
  mustDiffer(works.flatMap(typed => {
    floorsIn(typed)
    countIn(typed.section)
    return numbersIn(typed.building ?? '')
  }))
}

/** Grows whole buildings. */
export function plant(state: State, file: ProjectFile, typed: Typed, regionId?: number) {
  const has = (level: number) => file.levels.some(row => row.level === level)
  // Worked out before the first `grow`, so a refused count leaves no half-grown tree behind.
  const [floors, sections] = [floorsIn(typed), countIn(typed.section)]
  for (const value of newIn(state, file, typed.building)) {
    // Floors and sections carry no region, so it is set on the building alone, after `grow`.
    const building = Object.assign(grow(state, file, value), { regionId })
    for (const number of has(2) ? floors : []) {
      const floor = grow(state, file, String(number), building)
      for (const section of has(3) ? sections : []) grow(state, file, String(section), floor)
    }
  }
}
