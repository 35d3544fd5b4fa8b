import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest'
import { calculateInspectionCellData, withResults, type CapacityItem } from './calculateInspectionCellData'
import { capacityText, withEntered, withTyped } from './capacities'
import { bandsOf, isSameText, readCell, type Cell, type CellLink, type CellValues, type FormCell } from './cell'
import { followChoice, followLeaving, followTyping, followWitness, optionsOf, takeSamples, tickRadio, type Sheet } from './cellLinks'
import { formatOf, timeIn, timesAfter } from './cellTime'
import { mergeSheets } from './mergeSheets'

type Parameters = NonNullable<FormCell['excel_pos_parameter']>

function sheetOf(cells: Record<string, Parameters>): Sheet & { values: CellValues } {
  const read = Object.entries(cells).map(([td_excel_pos, excel_pos_parameter]) =>
    readCell({ td_excel_pos, column_total: 1, row_total: 1, excel_pos_parameter }))
  const values: CellValues = {}
  return {
    cells: Object.fromEntries(read.map(cell => [cell.position, cell])),
    values,
    get: ({ position, start }) => values[position] ?? start,
    put: (field, value) => { values[field] = value },
  }
}
const driving = (bind_event: string, onchange_field: CellLink | CellLink[], more = {}): Parameters =>
  ({ is_input: 1, ...more, extend: { is_change: 1, bind_event, onchange_field } })

test('a cell is what its first flag says, and begins with its default', () => {
  const kindOf = (parameters: Parameters) => sheetOf({ A1: parameters }).cells.A1!
  expect(kindOf({ is_input: '1', is_readonly: 1, default_value: 5 })).toMatchObject({ kind: 'readonly', start: 5 })
  expect(kindOf({ is_checkbox: 1, is_radio: 1, default_value: 0 })).toMatchObject({ kind: 'tick', start: false })
  expect(kindOf({ is_image_upload: 1, default_value: { url: 'a', xfileid: 7, allFile: [{ url: 'a', xfileid: 7 }] } }).start)
    .toMatchObject({ allFile: [{ url: 'a', id: 7, xfileid: 7 }], fileList: [{ url: 'a', id: 7, xfileid: 7 }] })
  expect(kindOf({ is_image_upload: 1, default_value: { allFile: '' } }).start).toEqual({ allFile: [], fileList: [] })
})

test.each([
  [1.5, '1.50', true], ['合格', ' 合格\n', true], ['', undefined, true], ['a\\uE601', 'a\uE601', true], [true, true, true],
  ['', 0, false], [1.5, '1.05', false], ['1#楼', '1', false],
])('a stored cell with %j holds what was sent as %j: %s', (stored, sent, isSame) => {
  expect(isSameText(stored, sent)).toBe(isSame)
})

test('rows that a high cell holds together are drawn as one', () => {
  const cell = (name: string, columns: number, rows = 1) => ({ name, columns, rows })
  const cells = [cell('title', 3), cell('side', 1, 2), cell('a', 2), cell('b', 2), cell('short', 2), cell('wide', 3), cell('end', 9)]
  expect(bandsOf(cells, 3).map(band => band.map(({ name }) => name)))
    .toEqual([['title'], ['side', 'a', 'b'], ['short'], ['wide'], ['end']])
})

describe('counts', () => {
  it.each([['2500', 3], ['3500', 4], ['many', 3], ['100', 3], ['３０００。5', 4]])('asks %s for %i samples', (text, samples) => {
    const sheet = sheetOf({ A1: driving('changeCapacity', [{ field: 'B1', standard_value: 1000, min: 3 }]) })
    followTyping(sheet, sheet.cells.A1!, text)
    expect(sheet.values).toEqual({ B1: samples })
  })

  it('are said in the words of the cell that they reach, and judged there', () => {
    const sheet = sheetOf({
      A1: driving('changeCapacity', [{ field: 'B1', standard_value: 10, min: 2, onchange_field: { field: 'C1' } }]),
      B1: driving('', { field: 'C1', value: '抽查5处，合格5处' }),
      C1: { is_input_selected: 1, extend: { option: [{ name: '/' }, { name: '抽查8处，合格8处' }],
        onchange_field: [{ field: 'D1' }, { field: 'E1' }, { field: 'F1' }] } },
      F1: { default_value: '合格' },
    })
    followTyping(sheet, sheet.cells.A1!, '120')
    expect(sheet.values).toEqual({ B1: 12, C1: '抽查12处，合格12处', E1: 12, F1: '合格' })
    expect(optionsOf(sheet, sheet.cells.C1!)).toEqual([{ name: '/' }, { name: '抽查12处，合格12处' }])
  })
})

describe('an inspection', () => {
  const inspected = (verdict: string) => sheetOf({
    A1: driving('inspectRecord', [{ field: 'AA1' }, { field: 'B1' }, { field: 'C2' }].reverse()),
    C2: { is_selected: 1, default_value: verdict, extend: [{ name: '不合格' }, { name: '100%' }] },
  })

  it.each([
    ['10/9', '合格', { B1: 10, C2: '不合格' }],
    ['20/19', '合格', { B1: 20, C2: '合格' }],
    ['２０。0/1８', '合格', { B1: 20, C2: '不合格' }],
    ['20/19', '100%', { B1: 20, C2: '95%' }],
    ['20/21', '100%', { B1: 20, C2: '100%' }],
    ['0/3', '合格', { B1: 0, C2: '' }],
    ['20/20', '不合格', { B1: 20, C2: '100%' }],
    ['20/20', '/', { B1: 20, C2: '100%' }],
    ['20', '合格', { B1: 20 }],
    ['none', '合格', {}],
    ['／', '合格', { AA1: '/', B1: '/', C2: '/' }],
  ])('typed as %s, usually %s', (text, usual, values) => {
    const sheet = inspected(usual)
    followTyping(sheet, sheet.cells.A1!, text)
    expect(sheet.values).toEqual(values)
  })

  it('picked from a list fills both numbers or none', () => {
    const sheet = inspected('合格')
    followChoice(sheet, sheet.cells.A1!, '抽查10处，合格9处')
    expect(sheet.values).toEqual({ AA1: 10, B1: 9, C2: '不合格' })
    followChoice(sheet, sheet.cells.A1!, '抽查10处')
    expect(sheet.values).toEqual({ AA1: '', B1: '', C2: '合格' })
  })

  it('that is corrected gets a good verdict also where none can be picked, and no other cell does', () => {
    const links = ['B1', 'C1', 'D1', 'E1'].map(field => ({ field }))
    const sheet = sheetOf({
      A1: driving('inspectRecord', links), D1: { is_input: 1, default_value: '不合格' }, E1: { default_value: '/', extend: [{ name: '见附件' }] },
    })
    followTyping(sheet, sheet.cells.A1!, '20/20')
    expect(sheet.values).toEqual({ C1: 20, D1: '合格' })
    followChoice(sheet, sheet.cells.A1!, '抽查9处，合格9处')
    expect(sheet.values).toEqual({ B1: 9, C1: 9, D1: '合格', E1: '/' })
  })

  it('offers the rate among the verdicts', () => {
    const sheet = inspected('合格')
    followTyping(sheet, sheet.cells.A1!, '3/2')
    sheet.put('A1', '3/2')
    expect(optionsOf(sheet, sheet.cells.C2!)).toEqual([{ name: '不合格' }, { name: '66.7%' }])
  })
})

test('a cell that is left sets others, by no rule but the known ones', () => {
  const links = [{ field: 'B1', value: true }]
  const sheet = sheetOf({ A1: driving('changeCheckbox', links), C1: driving('constructor', links) })
  followLeaving(sheet, sheet.cells.A1!, '')
  followLeaving(sheet, sheet.cells.C1!, 'x')
  expect(sheet.values).toEqual({})
  followLeaving(sheet, sheet.cells.A1!, 'x')
  expect(sheet.values).toEqual({ B1: true })
})

test.each([
  ['25', driving('changeCapacity', [{ field: 'B1', standard_value: 10, min: 2, onchange_field: { field: 'C1', value: '取0组/送0组' } }]),
    { B1: 3, C1: '取3组/送3组' }],
  ['5', driving('changeCapacity', [{ field: 'B1', standard_value: 10, min: 2 }]), { B1: 2 }],
  ['7', driving('spotResult', { field: 'B1', value: '取10组' }), { B1: '取7组' }],
  ['many', driving('spotResult', { field: 'B1', value: '取10组' }), {}],
  ['A-3', driving('changeInspectionBatch', [{ field: 'B1' }, { field: 'C1' }]), { B1: 'A-3', C1: 'A-3' }],
  [' ', driving('changeInspectionBatch', [{ field: 'B1' }]), {}],
])('in a witness record, %s in %o sets %o', (text, parameters, values) => {
  const sheet = sheetOf({ A1: parameters })
  followWitness(sheet, sheet.cells.A1!, text)
  expect(sheet.values).toEqual(values)
})

test('of a group only one is ticked', () => {
  const radio = (radio_name: string) => ({ is_radio: 1, radio_name })
  const sheet = sheetOf({ A1: radio('a'), B1: radio('a'), C1: radio('b') })
  tickRadio(sheet, sheet.cells.A1!, true)
  tickRadio(sheet, sheet.cells.B1!, true)
  expect(sheet.values).toEqual({ A1: false, B1: true })
})

describe('times', () => {
  beforeEach(() => { vi.useFakeTimers({ now: new Date(2024, 4, 6, 13, 5, 9) }) })
  afterEach(() => { vi.useRealTimers() })

  it.each([
    ['2024年2月9日', ['year', 'month', 'day'], '2024-02-09 13:05:09'],
    ['2024-2-9 7:30', ['year', 'month', 'day', 'hour', 'minute'], '2024-02-09 07:30:09'],
    ['8点5分', ['hour', 'minute'], '2024-05-06 08:05:09'],
    ['2024年2月', ['year', 'month', 'day'], undefined],
    ['2024年2月31日', ['year', 'month', 'day'], undefined],
    ['tomorrow', [], undefined],
  ] as const)('reads %s', (text, units, time) => {
    expect(timeIn(text, [...units])?.format('YYYY-MM-DD HH:mm:ss')).toBe(time)
  })

  it('sets later ones in other cells, written alike', () => {
    const links = [{ field: 'A1', parent: 'one', incr_time: '28', incr_time_type: 'days' }, { field: 'B1', parent: 'two' }]
    const timeUnits = ['year', 'month', 'day'] as const
    const time = timeIn('2024年2月9日', [...timeUnits])!
    expect(timesAfter(time, { links, timeUnits: [...timeUnits] }))
      .toEqual({ one: { A1: '2024年03月08日 ' }, two: { B1: '2024年02月09日 ' } })
    expect(formatOf(['hour', 'minute'])).toBe(' HH点mm分')
  })
})

describe('sampling', () => {
  const links = ['F6', 'E5', 'F5', 'E6'].map(field => ({ field, parent: 'one' }))
  const usual: CapacityItem = { id: 1, sample_type: 0, min_value: 5, max_value: 20, avg_spot_check: 10 }
  const samplesOf = (items: CapacityItem[], fields = links) =>
    Object.fromEntries(Object.entries(calculateInspectionCellData({ links: fields }, items))
      .map(([sheet, results]) => [sheet, results.map(({ onchange_field, value }) => `${onchange_field} ${value}`).join()]))
  const ranges = [{ min: '', max: 50, min_sample_number: 8 }, { min: 51, max: 90, min_sample_number: '13' }]

  it.each([
    [{ value: '3' }, 'E5 全,E6 全,F5 3,F6 3'],
    [{ value: 40 }, 'E5 全,E6 全,F5 5,F6 5'],
    [{ value: 100 }, 'E5 10,E6 10,F5 10,F6 10'],
    [{ value: 300 }, 'E5 20,E6 20,F5 20,F6 20'],
    [{ value: 10, avg_spot_check: '1/10' }, 'E5 20,E6 20,F5 20,F6 20'],
    [{ value: 21, avg_spot_check: '7/10', max_value: 50 }, 'E5 30,E6 30,F5 30,F6 30'],
    [{ value: 100, avg_spot_check: null }, 'E5 全,E6 全,F5 5,F6 5'],
    [{ value: 60, sample_type: 2, sample_number_range: ranges }, 'E5 全,E6 全,F5 13,F6 13'],
    [{ value: 60, sample_type: 1, sample_number_range: ranges }, 'E5 13,E6 13,F5 13,F6 13'],
    [{ value: 60, sample_type: 1, min_value: 14, sample_number_range: ranges }, 'E5 全,E6 全,F5 13,F6 13'],
    [{ value: 100, batch: { one: { 6: { min_value: 2, max_value: 50, avg_spot_check: 4 } } } }, 'E6 25,F6 25'],
    [{ value: 100, is_unset_use_default_setting: 1, batch: { one: { 6: { max_value: 50, avg_spot_check: 4 } } } },
      'E5 10,E6 25,F5 10,F6 25'],
  ])('of %o', (item, expected) => {
    expect(samplesOf([{ ...usual, ...item }])).toEqual({ one: expected })
  })

  it('adds up what several batches ask for, on each sheet by itself', () => {
    const fields = [{ field: 'B1', parent: 'two' }, { field: 'AA3', parent: 'one' }, { field: 'B2', parent: 'one' }]
    expect(samplesOf([{ ...usual, value: 100 }, { ...usual, value: 40 }], fields)).toEqual({ one: 'AA3 15,B2 15', two: 'B1 15' })
  })

  it('of one cell leaves what others have worked out for a sheet that wasn\'t shown since', () => {
    const cell = { links: [{ field: 'A1', parent: 'two' }] }
    const [old, other, fresh] = [{ onchange_field: 'A1', value: 3 }, { onchange_field: 'B1', value: 4 }, { onchange_field: 'A1', value: 5 }]
    expect(withResults({ two: [old!, other!] }, cell, { two: [fresh!] })).toEqual({ two: [other, fresh] })
    expect(withResults({ two: [old!] }, cell, {})).toEqual({})
  })

  it('takes a number typed elsewhere for its own batch alone', () => {
    const [beam, wall] = [{ id: 1, value: 20, unit: '件', isTicked: true }, { id: 2, unit: '面' }]
    const typed = withTyped([beam], wall, '8')
    expect(typed).toEqual([{ ...wall, value: 8, isTicked: true }, beam])
    expect(withTyped(typed, wall, '8面')).toEqual(typed)
    expect(withTyped([beam], wall, '面')[0]!.value).toBeUndefined()
  })

  it.each([
    ['梁:100件;\n板:2.5间', ['梁 100 件', '板 2.5 间']],
    ['梁:100件;\n电梯:2部', []],
    ['见附件', []],
  ])('begins with the batches that a record names: %s', (text, ticked) => {
    const items = [{ id: 1, name: '梁', unit: '件' }, { id: 2, name: '板', unit: '间' }, { id: 3, name: '梁板', unit: '处' }]
    const batches = withEntered(items, [], text).filter(({ isTicked }) => isTicked)
    expect(batches.map(({ name, value, unit }) => `${name} ${value} ${unit}`)).toEqual(ticked)
  })

  it('keeps the batches that a record names beside one that was typed into a cell of its own', () => {
    const [beam, slab] = [{ id: 1, name: '梁', unit: '件' }, { id: 2, name: '板', unit: '间' }]
    const batches = withEntered([beam, slab], withTyped([], beam, '120'), '梁:100件;\n板:20间')
    expect(capacityText(batches)).toBe('梁:120件;\n板:20间')
  })

  it('fills the cells, and is named in its own', () => {
    const sheet = sheetOf({ A1: { is_fixed_complete: 1 } })
    takeSamples(sheet, [{ onchange_field: 'A1', value: 8 }, { onchange_field: 'B1', value: 9 }])
    expect(sheet.values).toEqual({ A1: '全', B1: 9 })
    expect(capacityText([{ id: 1, name: '梁', value: 20, unit: '件' }, { id: 2, value: 5 }])).toBe('梁:20件;\n5')
  })

  function lineWith(found: string, result: string) {
    const sheet = sheetOf({
      B1: driving('spotResult', { field: 'C1', value: '抽查10处，合格10处' }),
      C1: driving('inspectRecord', ['A1', 'B1', 'D1'].map(field => ({ field })), { default_value: '抽查10处，合格10处' }),
      D1: { default_value: '合格' },
    })
    Object.assign(sheet.values, { A1: found === '/' ? '/' : 10, C1: found, D1: result })
    return sheet
  }

  it.each([
    ['10/8', '不合格', '10/8'], ['20/19', '合格', '20/19'], ['10/10', '不合格', '10/10'], ['/', '/', '/'],
    ['10/10', '合格', '抽查36处，合格36处'], ['', '合格', '抽查36处，合格36处'],
  ])('makes of %s, %s for a larger batch %s', (found, result, after) => {
    const sheet = lineWith(found, result)
    takeSamples(sheet, [{ onchange_field: 'A1', value: 36 }, { onchange_field: 'B1', value: 36 }])
    expect(sheet.values).toMatchObject({ A1: found === '/' ? '/' : 36, C1: after, D1: result })
  })

  it.each([
    ['10/8', '不合格', '10/8', '不合格'], ['10/10', '合格', '抽查12处，合格12处', '合格'], ['/', '/', '抽查12处，合格12处', '合格'],
  ])('makes of %s, %s where 12 are counted %s', (found, result, after, verdict) => {
    const sheet = lineWith(found, result)
    followLeaving(sheet, sheet.cells.B1!, '12')
    expect(sheet.values).toMatchObject({ C1: after, D1: verdict })
  })
})

describe('two who fill in one record', () => {
  const text = (start: string) => ({ ...sheetOf({ A1: {} }).cells.A1!, start })
  const { cells } = sheetOf({
    A1: {}, F1: {}, G1: driving('spotResult', { field: 'H1' }),
    H1: driving('inspectRecord', [{ field: 'F1' }, { field: 'G1' }, { field: 'K1' }]), K1: {},
    A2: {}, B2: { is_radio: 1, radio_name: 'end' }, C2: {}, D2: { is_radio: 1, radio_name: 'end' }, E2: {},
    A3: {}, B3: { is_input: 1 },
  })
  Object.assign(cells, { A1: text('<b>间距</b>'), A2: text('结论'), C2: text('同意'), E2: text('整改'), A3: text('工长') })
  const [good, bad, none] = [{ G1: 10, H1: '10/10', K1: '合格' }, { G1: 10, H1: '10/8', K1: '不合格' }, { B2: false, D2: false }]

  it.each<[string, Record<'began' | 'mine' | 'now', CellValues> & { sent?: CellValues }, string[], CellValues, CellValues?]>([
    ['different cells', { began: good, mine: { B3: '李' }, now: { K1: '不合格' } }, [], { ...good, B3: '李', K1: '不合格' }],
    [
      'one line anew', { began: bad, mine: good, now: { G1: 20, H1: '20/14' } },
      ['间距：10，10/10，合格', '间距：20，20/14，不合格'], good, { G1: 20, H1: '20/14', K1: '不合格' },
    ],
    [
      'the same figures, and judge them differently', { began: bad, mine: good, now: { H1: '10/10' } },
      ['间距：合格', '间距：不合格'], good, { ...good, K1: '不合格' },
    ],
    [
      'a verdict, and the figures that it was about', { began: bad, mine: { K1: '合格' }, now: { G1: 20, H1: '20/14' } },
      ['间距：10，10/8，合格', '间距：20，20/14，不合格'], { ...bad, K1: '合格' }, { G1: 20, H1: '20/14', K1: '不合格' },
    ],
    ['nothing but what one of them had sent already', { began: bad, sent: good, mine: { H1: '9/9' }, now: good }, [], { H1: '9/9' }],
    [
      'what had arrived without an answer, and judge it as before', { began: bad, sent: good, mine: good, now: { H1: '10/10' } },
      ['间距：合格', '间距：不合格'], good, { ...good, K1: '不合格' },
    ],
    [
      'another tick of one group', { began: none, mine: { B2: true }, now: { D2: true } },
      ['结论：同意', '结论：整改'], { B2: true, D2: false }, { B2: false, D2: true },
    ],
  ])('change %s', (_, { began, sent = began, mine, now }, asked, own, others = own) => {
    const books = { began: { one: began }, sent: { one: sent }, mine: { one: { ...began, ...mine } }, now: { one: { ...began, ...now } } }
    const merged = (winner: 'mine' | 'now') => mergeSheets([{ key: 'one', cells: cells as Record<string, Cell> }], books, winner)
    const { clashes } = merged('mine')
    expect(clashes.flatMap(({ label, mine, now }) => [`${label}：${mine}`, `${label}：${now}`])).toEqual(asked)
    expect([merged('mine'), merged('now')].map(({ merged }) => merged.one)).toMatchObject([own, others])
  })
})
