import { expect, test } from 'vitest'
import type { BuildingNode, TreeLine } from './buildings'
import { childlessParts, findParts, isChosen, lowestParts, noParts, partsName, turnPart, type PartSelection } from './parts'

const node = (id: number, value: number | string, unit: string, children: BuildingNode[] = []): BuildingNode =>
  ({ id, name: `${value}${unit}`, value, ename: unit, level: 1, is_children: children.length ? 1 : 0, children })
const floorsFrom = (first: number, values: (number | string)[]) => values.map((value, index) => node(first + index, value, '层'))
const line = (node: BuildingNode, ...parents: BuildingNode[]): TreeLine => ({ parents, node, siblings: [] })

const one = node(1, 1, '号楼', floorsFrom(11, [1, '2', 3, 4, 5, '1A', '机房']))
// Its floor has the id of one in the other building.
const two = node(2, 2, '号楼', floorsFrom(11, [1]))

const tick = (places: TreeLine[]) => places.reduce<PartSelection>((chosen, place) => turnPart(chosen, place)!, noParts)
const tickFloors = (...places: number[]) => tick(places.map(place => line(one.children![place]!, one)))

test.each([
  ['runs whatever the order of the ticks', tickFloors(4, 0, 2, 1), '1号楼/1层至3层、5层'],
  ['texts after the numbers, one by one', tickFloors(6, 5, 4), '1号楼/5层、机房层、1A层'],
  ['without what was ticked twice', tickFloors(0, 3, 3), '1号楼/1层'],
  ['steps of less than 1', tick([1, 1.5, 2.5, 4].map((value, id) => line(node(id, value, '段'), one))), '1号楼/1段至2.5段、4段'],
  ['whole buildings', tick([line(two), line(one)]), '1号楼至2号楼'],
])('%s', (_, chosen, name) => expect(partsName(chosen)).toBe(name))

test('parts of another building are never chosen with the others', () => {
  const chosen = tickFloors(0)
  const elsewhere = line(two.children![0]!, two)
  expect(isChosen(chosen, elsewhere)).toBe(false)
  expect(turnPart(chosen, elsewhere)).toBeUndefined()
  expect(turnPart(chosen, line(two))).toBeUndefined()
  expect(turnPart(turnPart(chosen, line(one.children![0]!, one))!, elsewhere)?.parents).toEqual([two])
})

test('parts are found again under their new names, without those that are gone', () => {
  const now = [{ ...one, name: 'A栋', children: [{ ...one.children![2]!, name: '避难层' }, one.children![0]!] }, two]
  const found = findParts(now, 'id', [1], [11, 12, 13])
  expect(partsName(found)).toBe('A栋/1层、避难层')
  expect(findParts(now, 'name', ['A栋'], [13, 11])).toEqual(found)
  for (const [path, ids] of [[['1号楼'], [11]], [['2号楼'], [12]]] as const) expect(findParts(now, 'name', path, ids)).toBe(noParts)
})

test('a part can be chosen where nothing lies below it, or on the lowest level alone', () => {
  const empty = node(3, 3, '号楼')
  const levels = [{ unit: '楼号' }, { unit: '楼层' }, { unit: '施工段' }]
  const lines = [line(one), line(empty), line(one.children![0]!, one), line(node(9, 1, '段'), one, one.children![0]!)]
  expect(lines.map(place => childlessParts(place, levels))).toEqual([false, true, true, true])
  expect(lines.map(place => lowestParts(place, levels))).toEqual([false, false, false, true])
  expect(lines.map(place => lowestParts(place, levels.slice(0, 1)))).toEqual([false, false, false, false])
})
