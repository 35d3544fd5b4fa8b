/*
 * Puts the three tree controls through the same actions and compares what they mark, report, order
 * and show. Most tests skip rendering: `open` hands shallow reactive props to a control's
 * composable and returns shortcuts that take keys instead of nodes, while the suite on rows mounts
 * the real components and reads their text. The watchers `open` creates live in an effect scope
 * renewed for each test. Time is faked, so a rebuild that a control delays takes place only when a
 * test moves the clock.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { createApp, effectScope, h, nextTick, reactive, shallowReactive, type Component, type EffectScope } from 'vue'
import CompactTree from './CompactTree.vue'
import { headCount, orgName } from './orgItem'
import { structureTree, treePicker } from './pickerRules'
import StructureTree from './StructureTree.vue'
import { branchLines, shownNodes } from './treeFolding'
import type { TreeKey } from './treeNode'
import TreePicker from './TreePicker.vue'
import type { CompactProps, PickerProps } from './treeProps'
import { useCompactTree } from './useCompactTree'
import { usePickerTree } from './usePickerTree'

/**
 * Nodes are looked up by the text of their key, so `2` and `'2'` in one list would lead to the
 * same node.
 */
interface Item {
  value: TreeKey
  label?: string
  name?: string
  disabled?: boolean
  sort?: number
  children?: Item[]
}
type Props = PickerProps<Item, boolean> & CompactProps<Item, boolean>

/**
 * Has to exist before `open` runs, as the composables register their watchers and their clean-up
 * with it.
 */
let scope: EffectScope
beforeEach(() => {
  vi.useFakeTimers()
  scope = effectScope()
})
// Ends the test's watchers and clears a rebuild still waiting on its timer, so that neither
// reaches into the next test.
afterEach(() => scope.stop())

/**
 * `null` makes `open` take the compact composable, which has no rules to pass.
 */
const controls = { TreePicker: treePicker, StructureTree: structureTree, CompactTree: null }
/** What the control sets by itself. */
const defaults = { TreePicker: { inheritParentDisabled: true }, StructureTree: {}, CompactTree: {} }

/**
 * Later spreads win: a test's own props override the control's defaults, and those the common
 * ones. With `packDisabledkey` on, locked nodes show up in the results too, unless a test turns it
 * off.
 */
function open(name: keyof typeof controls, start: Partial<Props>) {
  // Shallow, so that replacing `data` is noticed while the records stay plain, unless a test makes
  // them reactive itself.
  const props = shallowReactive<Props>({ defaultExpandAll: true, packDisabledkey: true, ...defaults[name], ...start })
  // Both events land in one list in the order they are sent, without their node: unfolding a row
  // and then choosing 2 gives `[true, 2]`.
  const sent: unknown[] = []
  const report = {
    change: (chosen: unknown) => sent.push(chosen),
    expand: (expand: boolean) => sent.push(expand),
  }
  const rules = controls[name]
  const control = scope.run(() => (rules ? usePickerTree(props, rules, report) : useCompactTree(props, report)))!
  // Looks in the current tree at each call, because a rebuild can put other nodes in place of the
  // old ones.
  const node = (key: TreeKey) => control.tree.value.byKey.get(String(key))!
  return {
    props,
    sent,
    node,
    ...control.operations,
    tap: (key: TreeKey) => control.tap(node(key)),
    toggle: (key: TreeKey) => control.toggle(node(key)),
    order: () => control.tree.value.list.map(({ key }) => key),
    shown: () => shownNodes(control.tree.value).map(({ key }) => key),
    lines: (key: TreeKey) => branchLines(control.tree.value, node(key)),
    // The data watcher runs in the flush that `nextTick` waits for. A control that delays its
    // rebuild still shows the old tree afterwards, until the clock is moved.
    async replace(data: Item[]) {
      props.data = data
      await nextTick()
    },
  }
}
type Control = ReturnType<typeof open>

/** A company whose second department is locked. */
const company = (): Item[] => [
  { value: 1, children: [{ value: 2 }, { value: 3, disabled: true, children: [{ value: 4 }] }] },
]
const several = { showCheckbox: true }

describe('what the controls do differently', () => {
  // A case holds its title, starting props, the action and the result per control. In the mark
  // above a ticked and a locked node, tapping 2 leaves 1 half marked (1) where the locked 3 counts
  // as an unticked child, but fully marked (2) where 3 is left out.
  const cases: [string, Partial<Props>, (tree: Control) => unknown, Record<keyof typeof controls, unknown>][] = [
    ['a tap on somebody in a locked department', several, tree => (tree.tap(4), tree.getCheckedKeys()),
      { TreePicker: null, StructureTree: [4], CompactTree: [3, 4] }],
    ['the same where departments only group their people', { ...several, inheritParentDisabled: false },
      tree => (tree.tap(4), tree.getCheckedKeys()), { TreePicker: [4], StructureTree: [4], CompactTree: [3, 4] }],
    ['a tick that meets a locked department', several, tree => (tree.tap(1), tree.getCheckedKeys()),
      { TreePicker: [1, 2], StructureTree: [1, 2, 4], CompactTree: [1, 2] }],
    ['the mark above a ticked and a locked node', several, tree => (tree.tap(2), tree.node(1).checkedStatus),
      { TreePicker: 1, StructureTree: 1, CompactTree: 2 }],
    ['choosing by the text of a numeric key', {}, tree => (tree.setCheckedKeys('2'), tree.getCheckedKeys()),
      { TreePicker: null, StructureTree: null, CompactTree: [2] }],
    ['ticking by the text of a numeric key', { ...several, checkStrictly: true },
      tree => (tree.setCheckedKeys(['2']), tree.getCheckedKeys()),
      { TreePicker: [2], StructureTree: [2], CompactTree: [2] }],
    ['a second tap on the chosen row', {}, tree => (tree.tap(2), tree.tap(2), [tree.sent, tree.getCheckedKeys()]),
      { TreePicker: [[2, 2], null], StructureTree: [[2, 2], null], CompactTree: [[2, 2], [2]] }],
    ['a second tap that may clear', { clearable: true },
      tree => (tree.tap(2), tree.tap(2), [tree.sent, tree.getCheckedKeys()]),
      { TreePicker: [[2, 2], null], StructureTree: [[2, 2], null], CompactTree: [[2, ''], []] }],
    ['the order of siblings', { data: [{ value: 'b', sort: 2, children: [{ value: 'c' }] }, { value: 'a', sort: 1 }] },
      tree => tree.order().join(''), { TreePicker: 'abc', StructureTree: 'bca', CompactTree: 'bca' }],
    ['whose record a node holds', {}, tree => tree.node(2).originItem === tree.props.data![0]!.children![0],
      { TreePicker: false, StructureTree: false, CompactTree: true }],
    ['a tap on a record marked disabled, where the page names another field',
      { disabledField: 'locked', data: [{ value: 1, disabled: true }] },
      tree => (tree.tap(1), tree.sent), { TreePicker: [], StructureTree: [], CompactTree: [] }],
    ['folding a branch and unfolding it again', {}, tree => (tree.toggle(1), tree.toggle(1), tree.shown()),
      { TreePicker: [1, 2, 3], StructureTree: [1, 2, 3], CompactTree: [1, 2, 3, 4] }],
  ]

  it.each(cases)('%s', (_, start, act, expected) => {
    // `company()` is called per control, so none of them works on records another has used; a
    // case's own `data` replaces it.
    const outcome = (name: keyof typeof controls) => act(open(name, { data: company(), ...start }))
    expect({
      TreePicker: outcome('TreePicker'),
      StructureTree: outcome('StructureTree'),
      CompactTree: outcome('CompactTree'),
    }).toEqual(expected)
  })

  it.each([
    ['TreePicker', 'keeps the marks and shows the data 36 ms later', [1, 2], [2]],
    ['StructureTree', 'keeps the marks and shows the data at once', [3, 1, 2], [2]],
    ['CompactTree', 'starts from its defaults, at once', [3, 1, 2], [1]],
  ] as const)('with new data %s %s', async (name, _, orderAtOnce, checked) => {
    const tree = open(name, { data: [{ value: 1 }, { value: 2 }], defaultCheckedKeys: 1 })
    // Moves the choice away from the default 1, which tells a control that keeps its marks (2)
    // from one that starts again (1).
    tree.tap(2)
    await tree.replace([{ value: 3 }, { value: 1 }, { value: 2 }])
    // Checked before the clock moves: a delayed control must still show the old order here.
    expect(tree.order()).toEqual(orderAtOnce)
    vi.advanceTimersByTime(36)
    expect([tree.order(), tree.getCheckedKeys()]).toEqual([[3, 1, 2], checked])
  })
})

describe.each(['TreePicker', 'StructureTree', 'CompactTree'] as const)('%s', name => {
  it('marks parents by their children and children by their parents', () => {
    const tree = open(name, { ...several, data: [{ value: 'A', children: [{ value: 'B' }, { value: 'C' }] }] })
    // Taps build on one another, and marks are listed in the order A, B, C. After B the parent is
    // half marked, `[1, 2, 0]`; C completes it, `[2, 2, 2]`; a tap on the full parent then clears
    // all three.
    const marksAfter = (key: string) => (tree.tap(key), tree.order().map(each => tree.node(each).checkedStatus))
    expect([marksAfter('B'), marksAfter('C'), marksAfter('A')]).toEqual([[1, 2, 0], [2, 2, 2], [0, 0, 0]])
    expect(tree.sent).toEqual([['B'], ['A', 'B', 'C'], []])
  })

  it('marks one node alone where marks are independent', () => {
    const tree = open(name, { ...several, checkStrictly: true, data: company() })
    tree.tap(1)
    expect([tree.getCheckedKeys(), tree.getHalfCheckedNodes()]).toEqual([[1], []])
  })

  it('chooses leaves only, when told so', () => {
    const tree = open(name, { onlyRadioLeaf: true, defaultExpandAll: false, data: company() })
    // Node 1 has children, so this tap only unfolds it and reports `true`. Node 4 stays hidden,
    // since 3 is still folded.
    tree.tap(1)
    tree.tap(2)
    expect([tree.sent, tree.getCheckedKeys(), tree.shown()]).toEqual([[true, 2], [2], [1, 2, 3]])
  })
})

it('never ticks again what a page has unticked', async () => {
  const tree = open('StructureTree', { ...several, data: [{ value: 1, children: [{ value: 2 }, { value: 3 }] }] })
  // 9 has no node yet and must be remembered until the data brings one. 1 ticks its children 2 and
  // 3 as well.
  tree.setCheckedKeys([1, 9])
  // Withdraws what the tick on 1 gave to 2. Were 1 still remembered as wanted, the rebuild below
  // would tick 2 again.
  tree.setCheckedKeys([2], false)
  tree.setCheckedKeys([3])
  expect(tree.getCheckedKeys()).toEqual([3])
  await tree.replace([{ value: 1, children: [{ value: 2 }, { value: 3 }] }, { value: 9 }])
  expect(tree.getCheckedKeys(), 'a key that had no node yet').toEqual([3, 9])
})

it('starts from new defaults that come with new data', async () => {
  const tree = open('StructureTree', { defaultExpandAll: false, data: company() })
  // Not awaited yet: the new data is set, but its watcher waits for the flush. The defaults
  // assigned next are remembered synchronously, so the rebuild already finds them.
  const replaced = tree.replace(company())
  Object.assign(tree.props, { defaultCheckedKeys: 2, defaultExpandedKeys: [1] })
  await replaced
  expect([tree.getCheckedKeys(), tree.shown()]).toEqual([[2], [1, 2, 3]])
})

it.each(['TreePicker', 'StructureTree', 'CompactTree'] as const)('%s stays as it is when it gets the same records again', async name => {
  const tree = open(name, { ...several, data: company() })
  const state = () => [tree.getCheckedKeys(), tree.shown()]
  tree.tap(2)
  tree.toggle(3)
  const before = state()
  // A new array around the same record objects. Trees are compared by record identity, so a second
  // `company()` would count as new data.
  await tree.replace([...tree.props.data!])
  // Lets a delayed rebuild happen; without it the comparison would pass before anything had been
  // rebuilt.
  vi.advanceTimersByTime(36)
  expect(state()).toEqual(before)
})

it('answers with keys and records as they are by now', async () => {
  const data = reactive(company())
  const tree = open('StructureTree', { ...several, data })
  // The key and the leaf field are among what the data watcher follows, so this leads to a rebuild
  // in the next flush.
  Object.assign(data[0]!, { value: 5, leaf: true })
  await nextTick()
  // A label causes no rebuild. It reaches the node and its copied record only when the query below
  // brings them up to date.
  data[0]!.label = '公司'
  const [node] = tree.getUncheckedNodes()
  expect([node!.key, node!.showArrow, node!.label, node!.originItem.label]).toEqual([5, false, '公司', '公司'])
})

// Three ways a page may pass its records on. The mapped list makes new objects at each drawing, so
// there the tree can't rely on record identity.
describe.each<[string, (records: Item[]) => Item[]]>([
  ['the records themselves', records => records],
  ['a filtered list', records => records.filter(({ value }) => value)],
  ['a mapped list', records => records.map(record => ({ ...record }))],
])('rows follow %s', (_, listOf) => {
  // Only TreePicker sorts: 李强 (-1) comes before 张伟 (no sort, so 0), and 工程部 (1) after 质检部 (0). The
  // others keep the order of the records.
  const faces: [string, Component, Record<string, unknown>, string[]][] = [
    ['TreePicker', TreePicker, { append: '新' }, ['质检部', '工程部 新', '李强', '张伟']],
    ['StructureTree', StructureTree, { holder_name: '王芳', person_num: 3, isLeader: true },
      ['工程部（王芳）(3人)部门领导', '张伟', '李强', '质检部']],
    ['CompactTree', CompactTree, { append: '新' }, ['工程部 新', '张伟', '李强', '质检部']],
  ]

  it.each(faces)('in %s', async (_, face, change, expected) => {
    // A fixed height for every element, so that the rows drawn don't depend on layout in the test
    // environment.
    vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(800)
    const records = reactive<Item[]>([
      { value: 1, label: '部门', name: '工程部', children: [{ value: 2, label: '张伟' }] },
      { value: 3, label: '质检部' },
    ])
    const place = document.createElement('div')
    createApp(() => h(face, { data: listOf(records), defaultExpandAll: true })).mount(place)
    // The order matters: a delayed rebuild sets its timer during the flush, so moving the clock
    // first would miss it. The async variant also lets the drawing that follows finish.
    const settle = async () => {
      await nextTick()
      await vi.advanceTimersByTimeAsync(36)
    }
    await settle()

    // One by one: each must be noticed on its own.
    records[0]!.children!.push({ value: 4, label: '李强', sort: -1 })
    await settle()
    records[0]!.sort = 1
    await settle()
    Object.assign(records[0]!, { label: '工程部', ...change })
    await settle()
    expect([...place.querySelectorAll('[role=treeitem]')].map(row => row.textContent.trim())).toEqual(expected)
  })
})

it('loads children once, when their node is first unfolded', async () => {
  // `full` repeats a key, of which one row may appear, and brings `wanted`, a default key that had
  // no node until then. `empty` must lose its arrow, and `broken` must stay loadable.
  const answers: Record<string, () => Promise<Item[]>> = {
    full: async () => [{ value: 'new' }, { value: 'new' }, { value: 'wanted' }],
    empty: async () => [],
    broken: async () => { throw new Error('offline') },
  }
  const loadApi = vi.fn(({ key }: { key: TreeKey }) => answers[key]!())
  const tree = open('TreePicker', {
    ...several,
    loadMode: true,
    loadApi,
    defaultCheckedKeys: ['wanted'],
    data: Object.keys(answers).map(value => ({ value })),
  })
  vi.spyOn(console, 'error').mockImplementation(() => {})

  for (const key of Object.keys(answers)) {
    tree.toggle(key)
    // Comes while the first load is still running and must not start another.
    tree.toggle(key)
  }
  // Moves no time, but lets the promises of the loads settle.
  await vi.advanceTimersByTimeAsync(0)
  expect(tree.shown()).toEqual(['full', 'new', 'wanted', 'empty', 'broken'])
  expect(tree.getCheckedKeys()).toEqual(['wanted'])
  expect(tree.node('empty').showArrow).toBe(false)

  tree.toggle('full')
  tree.toggle('full')
  tree.toggle('broken')
  // The loop accounts for one call per key. Folding and unfolding `full` adds none, while `broken`
  // is asked again because its load failed.
  expect(loadApi.mock.calls.map(([{ key }]) => key)).toEqual(['full', 'empty', 'broken', 'broken'])
})

it('draws lines only where siblings follow', () => {
  const tree = open('StructureTree', {
    data: [{
      value: 'root',
      children: [{ value: 'B', children: [{ value: 'B1' }] }, { value: 'C', children: [{ value: 'C1' }] }],
    }],
  })
  // Sorted, because a row's own line is listed before those of its ancestors. B1 gets `1` since C
  // still follows B, and `2 ends` for itself; C1 has no line at level 1, as C is the last there.
  const drawn = (key: string) => tree.lines(key).map(({ level, isLast }) => `${level}${isLast ? ' ends' : ''}`).sort()
  expect([drawn('root'), drawn('B'), drawn('B1'), drawn('C'), drawn('C1')])
    .toEqual([[], ['1'], ['1', '2 ends'], ['1 ends'], ['2 ends']])
})

// The last two cases differ in `show_person_num`, which brings back the count that `node_type: 2`
// hides. A count of 0 reads as empty, and `position` changes the name only together with `isUser`.
it.each([
  [{ name: '工程部', holder_name: '张伟', holder_role: '部长' }, '工程部（部长 张伟）', ''],
  [{ name: '工程部', holder_name: '张伟', person_num: 5, node_type: 1 }, '工程部（张伟）', '(5人)'],
  [{ isUser: true, position: '项目经理', person_num: 0 }, '项目经理（李强）', ''],
  [{ position: '资料员', person_num: 5, node_type: 2 }, '李强', ''],
  [{ person_num: 5, node_type: 2, show_person_num: true }, '李强', '(5人)'],
])('%o reads %s%s', (item, name, count) => {
  expect([orgName(item, '李强'), headCount(item)]).toEqual([name, count])
})
