import JSZip from 'jszip'
import { expect, test } from 'vitest'
import { readSpreadsheet } from './spreadsheet'
import { shownNumber } from './spreadsheetFile'

test.each([
  [45292, 14, undefined, '2024-01-01'],
  [45292.5, 164, 'yyyy"年"m"月"d"日" h:mm', '2024-01-01 12:00'],
  [0.25, 20, undefined, '06:00'],
  [0.955, 10, undefined, '95.50%'],
  [1234.5, 4, undefined, '1,234.50'],
  [0.1 + 0.2, 0, 'General', '0.3'],
  [12, 164, '0"m"', '12'],
])('%d in format %i %s reads %s', (value, id, format, text) => {
  expect(shownNumber(value, id, format)).toBe(text)
})

const relate = (links: Record<string, string>) => `<Relationships>${Object.entries(links)
  .map(([id, target]) => `<Relationship Id="${id}" Target="${target}"/>`).join('')}</Relationships>`
const root = 'xmlns:r="urn:r"'

function read(parts: Record<string, string>) {
  const zip = new JSZip()
  for (const [path, content] of Object.entries(parts)) zip.file(path, content)
  return zip.generateAsync({ type: 'blob' }).then(readSpreadsheet)
}

test('a spreadsheet keeps its merged cells, its gaps and its photos in place', async () => {
  const sheets = await read({
    'xl/workbook.xml': `<workbook ${root}><sheets>
      <sheet name="记录" r:id="s1"/><sheet name="参数" state="hidden" r:id="s1"/></sheets></workbook>`,
    'xl/_rels/workbook.xml.rels': relate({ s1: '/xl/worksheets/sheet1.xml' }),
    'xl/sharedStrings.xml': '<sst><si><r><t>A</t></r><r><t>&amp;B</t></r><rPh><t>reading</t></rPh></si></sst>',
    'xl/worksheets/sheet1.xml': `<worksheet ${root}><cols><col min="2" max="2" width="20"/></cols><sheetData>
      <row r="1" ht="30"><c r="A1" t="s"><v>0</v></c></row>
      <row r="3"><c r="C3"><v>7</v></c></row></sheetData>
      <mergeCells><mergeCell ref="A1:B2"/><mergeCell ref="A3:XFD1048576"/></mergeCells><drawing r:id="d1"/></worksheet>`,
    'xl/worksheets/_rels/sheet1.xml.rels': relate({ d1: '../drawings/drawing1.xml' }),
    'xl/drawings/drawing1.xml': `<wsDr ${root}>
      <anchor><from><col>1</col><row>1</row></from><pic><blip r:embed="p1"/></pic></anchor></wsDr>`,
    'xl/drawings/_rels/drawing1.xml.rels': relate({ p1: '../media/image1.png' }),
    'xl/media/image1.png': 'photo',
  })
  expect(sheets.map(({ name }) => name)).toEqual(['记录'])
  const [usual, wide] = sheets[0]!.widths
  expect(wide! / usual!).toBeCloseTo(20 / 9)
  expect(sheets[0]!.bands.flat().map(({ position, columns, rows, kind }) => [position, columns, rows, kind])).toEqual([
    ['1 1', 2, 2, 'photos'], ['1 3', 1, 1, 'fixed'], ['2 3', 1, 1, 'fixed'], ['3 1', 3, 1, 'fixed'],
  ])
})

test.each([[7, 39], [12345678, 117], ['1234567890', 117]])('columns are as narrow as %s allows', async (value, width) => {
  const [sheet] = await read({
    'xl/workbook.xml': `<workbook ${root}><sheets><sheet name="记录" r:id="s1"/></sheets></workbook>`,
    'xl/_rels/workbook.xml.rels': relate({ s1: 'worksheets/sheet1.xml' }),
    'xl/worksheets/sheet1.xml': `<worksheet><sheetData><row r="1">
      <c r="A1"><v>${value}</v></c><c r="B1"><v>1</v></c></row></sheetData></worksheet>`,
  })
  expect(sheet!.widths.map(Math.round)).toEqual([width, width])
})

test('a sheet that no phone can draw is left to other apps', async () => {
  await expect(read({
    'xl/workbook.xml': `<workbook ${root}><sheets><sheet name="记录" r:id="s1"/></sheets></workbook>`,
    'xl/_rels/workbook.xml.rels': relate({ s1: 'worksheets/sheet1.xml' }),
    'xl/worksheets/sheet1.xml': '<worksheet><sheetData><row r="1048576"><c r="XFD1048576"><v>7</v></c></row></sheetData></worksheet>',
  })).rejects.toThrow('too large')
})
