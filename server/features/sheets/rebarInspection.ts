/*
 * Holds two workbooks as plain data: the acceptance of reinforcement with its measurements, and
 * the witnessed sampling of the steel. Cells refer to each other through onchange_field, which
 * names a target by position, or by input_name in the sampling sheets, and where needed the
 * target's sheet by its pinyin as parent. The positions are therefore links as well as places:
 * whoever moves a cell must also change the fields that name it.
 */
import { cell, title, type Sheet } from './cells'

/** The workbook for the acceptance of reinforcement: its record, and what was measured for it. */

const BATCH = 'jianyanpi'
/**
 * Both keys do double duty: they are the parent in links between the two sheets, and the key under
 * which a sheet's values are stored. Changing one would cut stored records off from their sheet.
 */
const MEASURED = 'yuanshijilu'

/**
 * Each text becomes one row of the record, with its own sampling, finding and result cells.
 */
const items = [
  '受力钢筋的牌号、规格和数量', '钢筋安装牢固，位置符合设计要求', '纵向受力钢筋的锚固长度',
]
/**
 * The first row below the headings in row 5. Three items fill rows 6 to 8, and the photo row is
 * fixed at 9, so a fourth item would need everything from there on moved down, with the links to
 * it.
 */
const FIRST = 6
/**
 * Keeps each text with its row, so that cells and links are built from the same number: the second
 * item has row 7 and the cells B7, F7, G7, H7 and K7.
 */
const rows = items.map((text, index) => ({ text, row: FIRST + index }))

/**
 * Shared on purpose: the text that a change in column G names for column H is also the first
 * option offered in H.
 */
const counted = '抽查5处，合格5处'

/**
 * Twelve columns, A to L, which the widths of a row must fill without overlap: in row 2, A takes
 * 2, C 4, G 2 and I 4. The cell at A6 spans all item rows, so those begin at B. The date in I3
 * points to I12, with 7 days to add, and to C2 of the measurements. The capacity in C4 points to
 * columns F and G of each item and to I2 and I3 of the measurements. The two radio cells belong
 * together by their radio_name.
 */
const record: Sheet = {
  name: '验收记录',
  pinyin: BATCH,
  columns: 12,
  cells: [
    title('钢筋安装检验批质量验收记录', 12),
    cell('A2', 2, '工程名称'),
    cell('C2', 4, { is_input: 1, is_readonly: 1, default_value: '云栖苑A&amp;B地块住宅' }),
    cell('G2', 2, '施工单位'),
    cell('I2', 4, { is_input: 1, default_value: '上海澄垣建设工程有限公司' }),
    cell('A3', 2, '验收依据'),
    cell('C3', 4, { is_selected: 1, default_value: '', extend: { method: 'acceptanceStandard' } }),
    cell('G3', 2, '验收日期'),
    cell('I3', 4, {
      is_time_selected: 1,
      calendar_type: { year: 1, month: 1, day: 1 },
      extend: {
        is_change: 1,
        bind_event: 'changeInspectionBatch',
        onchange_field: [
          { field: 'I12', parent: BATCH, incr_time: 7, incr_time_type: 'days' }, { field: 'C2', parent: MEASURED },
        ],
      },
    }),
    cell('A4', 2, '检验批容量'),
    cell('C4', 10, {
      is_input_selected_multiple: 1,
      extend: {
        bind_event: 'inspectionBatchCapacity',
        onchange_field: [
          ...rows.flatMap(({ row }) => [{ field: `F${row}`, parent: BATCH }, { field: `G${row}`, parent: BATCH }]),
          { field: 'I2', parent: MEASURED }, { field: 'I3', parent: MEASURED },
        ],
      },
    }, { place: 'flex-start' }),
    cell('A5', 5, '验收项目', { bold: true }),
    cell('F5', 1, '最小抽样', { bold: true }),
    cell('G5', 1, '实际抽样', { bold: true }),
    cell('H5', 3, '检查记录', { bold: true }),
    cell('K5', 2, '检查结果', { bold: true }),
    cell(`A${FIRST}`, 1, '主控项目', { rows: rows.length, bold: true }),
    ...rows.flatMap(({ text, row }) => [
      cell(`B${row}`, 4, text, { place: 'flex-start', height: 90 }),
      cell(`F${row}`, 1, { is_input: 1, ...row === FIRST && { is_fixed_complete: 1 } }),
      cell(`G${row}`, 1, {
        is_input: 1, extend: { is_change: 1, bind_event: 'spotResult', onchange_field: { field: `H${row}`, value: counted } },
      }),
      cell(`H${row}`, 3, {
        is_input_selected: 1,
        extend: {
          option: [{ name: counted }, { name: '共5处，全部检查，合格5处' }, { name: '／' }],
          is_change: 1,
          bind_event: 'inspectRecord',
          onchange_field: [{ field: `F${row}` }, { field: `G${row}` }, { field: `K${row}` }],
        },
      }),
      cell(`K${row}`, 2, {
        is_selected: 1, default_value: '合格', extend: [{ name: '合格' }, { name: '不合格' }, { name: '100%' }],
      }),
    ]),
    cell('A9', 2, '现场照片'),
    cell('C9', 4, { is_image_upload: 1, extend: { tag: '钢筋绑扎完成后拍摄' } }, { height: 200 }),
    cell('G9', 2, '隐蔽前清理'),
    cell('I9', 1, { is_checkbox: 1 }),
    cell('J9', 3, '已完成', { place: 'flex-start' }),
    cell('A10', 2, '验收结论'),
    cell('C10', 1, { is_radio: 1, radio_name: 'conclusion', default_value: 1 }),
    cell('D10', 3, '同意隐蔽', { place: 'flex-start' }),
    cell('G10', 1, { is_radio: 1, radio_name: 'conclusion' }),
    cell('H10', 5, '整改后复验', { place: 'flex-start' }),
    cell('A11', 2, '检查结果'),
    cell('C11', 10, {
      is_textarea: 1, extend: { is_show_request_button: 1, option: [{ name: '主控项目全部合格，同意报监理验收。' }] },
    }, { place: 'flex-start', height: 200 }),
    cell('A12', 2, '专业工长'),
    cell('C12', 4, { is_input: 1 }),
    cell('G12', 2, '归档日期'),
    cell('I12', 4, { is_time_selected: 1, calendar_type: { year: 1, month: 1, day: 1 } }),
  ],
}

/**
 * One column for each of ten readings; with the label over A and B they fill the twelve columns.
 */
const letters = ['C', 'D', 'E', 'F', 'G', 'H', 'I', 'J', 'K', 'L']

/**
 * Rows 6 to 8 come from three labels with ten inputs each, so the second label has A7 and the
 * inputs C7 to L7. C2, I2 and I3 must keep their positions because the record sheet points to
 * them. Within this sheet the total in C3 points to I4, with a standard value of 10 and a minimum
 * of 3, and the name in C4 points to the checkbox in L5.
 */
const measured: Sheet = {
  name: '原始记录',
  pinyin: MEASURED,
  columns: 12,
  cells: [
    title('现场验收检查原始记录', 12),
    cell('A2', 2, '检查日期'),
    cell('C2', 4, { is_time_selected: 1, calendar_type: { year: 1, month: 1, day: 1 } }),
    cell('G2', 2, '最小抽样'),
    cell('I2', 4, { is_input: 1, extend: { unit: '处' } }),
    cell('A3', 2, '构件总数'),
    cell('C3', 4, {
      is_input: 1,
      extend: { unit: '件', is_change: 1, bind_event: 'changeCapacity', onchange_field: [{ field: 'I4', standard_value: 10, min: 3 }] },
    }),
    cell('G3', 2, '实际抽样'),
    cell('I3', 4, { is_input: 1, extend: { unit: '处' } }),
    cell('A4', 2, '检查人'),
    cell('C4', 4, { is_input: 1, extend: { is_change: 1, bind_event: 'changeCheckbox', onchange_field: [{ field: 'L5', value: true }] } }),
    cell('G4', 2, '抽查件数'),
    cell('I4', 4, { is_input: 1, extend: { unit: '件' } }),
    cell('A5', 11, '检查人已到场', { place: 'flex-end' }),
    cell('L5', 1, { is_checkbox: 1 }),
    ...['间距偏差 mm', '排距偏差 mm', '保护层厚度 mm'].flatMap((text, index) => [
      cell(`A${6 + index}`, 2, text),
      ...letters.map(letter => cell(`${letter}${6 + index}`, 1, { is_input: 1 })),
    ]),
  ],
}

/**
 * The order matters: the record comes first and is what opens when no sheet is named, and the
 * form's seed takes the second one as its original record.
 */
export const rebarInspection = [record, measured]

/** Who has seen how the steel was sampled. It names its cells by their fields. */
export const rebarSampling: Sheet[] = [
  {
    name: '见证记录',
    pinyin: 'jianzheng',
    columns: 12,
    cells: [
      title('见证取样送检记录', 12),
      cell('A2', 2, '取样部位'),
      cell('C2', 4, { is_input: 1, is_readonly: 1, input_name: 'part', default_value: '三层梁、板' }),
      cell('G2', 2, '样品名称'),
      cell('I2', 4, {
        is_selected: 1, input_name: 'steel', default_value: 2, extend: [{ id: 1, name: 'HRB400 Φ12' }, { id: 2, name: 'HRB400 Φ20' }],
      }),
      cell('A3', 2, '进场重量'),
      cell('C3', 4, {
        is_input: 1,
        input_name: 'weight',
        extend: {
          unit: '吨',
          is_change: 1,
          bind_event: 'changeCapacity',
          onchange_field: [{ field: 'samples', standard_value: 60, min: 2, onchange_field: { field: 'summary', value: '取样0组，送检0组' } }],
        },
      }),
      cell('G3', 2, '取样数量'),
      cell('I3', 4, { is_input: 1, input_name: 'samples', extend: { unit: '组' } }),
      cell('A4', 2, '取样情况'),
      cell('C4', 10, { is_input: 1, input_name: 'summary' }),
      cell('A5', 2, '见证记录'),
      cell('C5', 10, { is_textarea: 1, input_name: 'notes' }, { place: 'flex-start', height: 300 }),
      cell('A6', 2, '样品照片'),
      cell('C6', 4, { is_image_upload: 1, input_name: 'photo', extend: { tag: '见证人与样品合影' } }, { height: 200 }),
      cell('G6', 4, '样品已加封'),
      cell('K6', 2, { is_checkbox: 1, input_name: 'sealed' }),
    ],
  },
  {
    name: '送检信息',
    pinyin: 'songjian',
    columns: 6,
    cells: [title('送检信息', 6), cell('A2', 2, '检测单位'), cell('C2', 4, { is_input: 1, input_name: 'laboratory' })],
  },
]
