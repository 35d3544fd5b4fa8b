import { expect, test } from 'vitest'
import { addSibling, unfold, type BuildingNode } from './buildings'
import { joinContacts, splitContacts, type ContactRow } from './contacts'
import type { UnitType } from './firms'
import { chooseOn, offersOf } from './partCategories'
import { followTemplate, move } from './projectType'
import { assignedUnits, getHiddenUnits, getUnitData, missingLeader, type UnitKind } from './units'

const node = (id: number, name: string, ename: string): BuildingNode => ({ id, name, value: String(id), ename, level: 1 })

test('a new part is told where it stands and what stands beside it', () => {
  const [building, floor, section] = [node(1, '1号楼', 'building'), node(3, '3层', 'floor'), node(2, '2施工段', 'section')]
  expect(addSibling({ project_id: 7 }, [], [building])).toEqual({ project_id: 7, level: 1, levelStr: '1号楼' })
  expect(addSibling({ project_id: 7 }, [building, floor], [section, section])).toEqual({
    project_id: 7,
    level: 3,
    present: '1号楼/3层',
    cur_building_body: '1号楼:1:building|3层:3:floor',
    levelStr: '2施工段，2施工段',
  })
})

test('what is opened shows its parts, and where the next one is added', () => {
  const floor = node(1, '1层', 'floor')
  const buildings = [{ ...node(1, '1号楼', 'building'), children: [floor] }, node(2, '2号楼', 'building')]
  const shown = (opened: string[]) =>
    unfold(buildings, [{ unit: '楼号' }, { unit: '楼层' }], new Set(opened)).map(line => line.node?.name ?? `+${line.parents.length}`)
  expect(shown([])).toEqual(['+0', '1号楼', '2号楼'])
  // The floor has the building's number; below it nothing can be added.
  expect(shown(['1', '1/1'])).toEqual(['+0', '1号楼', '+1', '1层', '2号楼'])
})

test.each([
  [{ name: '丁一,王二', phone: '139' }, [{ name: '丁一', phone: '139' }, { name: '王二', phone: '' }]],
  [{ name: '', phone: '' }, []],
  [{ name: null }, []],
])('%o names %o', (stored, rows) => expect(splitContacts(stored)).toEqual(rows))

const unit = (id: number, input_name: UnitType, value: number | '', person: ContactRow[] = []): UnitKind => ({
  id, name: `单位${id}`, input_name, value, specialties: 'none', person_category: [{ id: 9, name: '负责人', isRequired: true, person }],
})
const leader = { name: '丁一', phone: '139' }

test.each([
  ['another part asks for nobody', [unit(1, 'firm_a', '')], undefined],
  ['the own unit needs a firm', [unit(1, 'firm_b', '')], '请选择单位1'],
  ['and somebody who leads', [unit(1, 'firm_b', 5)], '请添加单位1的负责人'],
  ['who is there', [unit(1, 'firm_b', 5, [leader])], undefined],
  ['other units need none', [unit(2, 'firm_build', '')], undefined],
])('%s', (_, units, missing) => expect(missingLeader(units, 1)).toBe(missing))

test('units without a firm are not sent', () => {
  const units = [unit(1, 'firm_a', ''), unit(2, 'firm_b', 5, [leader, leader])]
  expect(getUnitData(units, { firm_b: [{ id: 5, name: '筑衡' }] }))
    .toEqual({ firm_b: { id: 5, name: '筑衡', person: [{ id: 9, ...joinContacts([leader, leader]) }] } })
})

test('a firm stays in the project though the category no longer shows its unit', () => {
  const firm = { id: 5, person: [] }
  const assigned = assignedUnits({ firm_a: firm, firm_b: [], firm_build: firm })
  expect(getHiddenUnits(assigned, [unit(1, 'firm_a', '')])).toEqual({ firm_build: firm })
})

test('another division drops the choices below it, the same one keeps them', () => {
  const tree = [{ id: 1, label: '主体', children: [{ id: 2, label: '混凝土', children: [{ id: 3, label: '钢筋' }] }] }, { id: 4, label: '主体' }]
  const path = [{ id: '1', label: '主体' }, { id: '2', label: '混凝土' }, { id: 3, label: '钢筋' }]
  expect(offersOf(tree, path, 3).map(offers => offers.length)).toEqual([2, 1, 1])
  expect(chooseOn(path, 0, tree[0]!)).toHaveLength(3)
  expect(chooseOn(path, 0, tree[1]!)).toEqual([{ id: 4, label: '主体' }])
})

test('a template ticks the common specifications and brings its own', () => {
  const type = {
    name: '',
    specifications: [
      { attr_name: '灌注桩', isTicked: false }, { attr_name: '旋喷桩', isTicked: true }, { attr_name: '旧', isTicked: true, isCustom: true },
    ],
    processes: [],
  }
  expect(followTemplate(type, { id: 1, name: '桩基', attr: [{ attr_name: '灌注桩' }, { attr_name: '管桩' }] })).toEqual({
    name: '桩基',
    specifications: [
      { attr_name: '灌注桩', isTicked: true }, { attr_name: '旋喷桩', isTicked: true }, { attr_name: '管桩', isTicked: true, isCustom: true },
    ],
    processes: [],
  })
  const steps = ['a', 'b']
  move(steps, 0, -1)
  move(steps, 1, 1)
  expect(steps).toEqual(['a', 'b'])
  move(steps, 1, -1)
  expect(steps).toEqual(['b', 'a'])
})
