import { bandsOf, readCell } from './cell'
import { all, linksOf, number, partOf, readPictures, readStyles, shownNumber, textIn, type Style, type Styles } from './spreadsheetFile'

/** A point of a spreadsheet, and the width of a figure in it, in rpx. */
const POINT = 2
const FIGURE = 13

/** One stray sign far out would have a phone draw millions of empty cells. */
const MOST_CELLS = 100_000

interface Place { row: number; column: number }
type Content = Place & { text: string; style: Style }

/** The width that a text needs in any case, since no number or word may be broken. */
const leastWidth = (text: string) => (Math.max(2, ...(text.match(/[\w.,:/%+-]+/g) ?? []).map(({ length }) => length)) + 1) * FIGURE

const key = ({ row, column }: Place) => `${row} ${column}`

/** Where a cell or an area begins, and its size. */
function areaOf(reference: string) {
  const [start, end = start] = reference.split(':').map(position => ({
    row: Number(position.replace(/\D/g, '')),
    column: [...position.replace(/[^A-Z]/g, '')].reduce((sum, letter) => sum * 26 + letter.charCodeAt(0) - 64, 0),
  }))
  return { ...start!, rows: end!.row - start!.row + 1, columns: end!.column - start!.column + 1 }
}

function textOf(cell: Element, texts: string[], { formatId = 0, format }: Partial<Styles[number]>) {
  const value = all(cell, 'v')[0]?.textContent ?? ''
  const type = cell.getAttribute('t') ?? 'n'
  if (type === 's') return texts[Number(value)] ?? ''
  if (type === 'inlineStr') return textIn(cell)
  return type === 'n' && value ? shownNumber(Number(value), formatId, format) : value
}

/** All cells that show something. Files may leave out where a row or cell stands that follows the last. */
function readContents(xml: Document, texts: string[], styles: Styles) {
  const contents: Content[] = []
  let row = 0
  for (const line of all(xml, 'row')) {
    row = number(line, 'r') || row + 1
    let column = 0
    for (const cell of line.children) {
      column = areaOf(cell.getAttribute('r') ?? '').column || column + 1
      const kind: Partial<Styles[number]> = styles[number(cell, 's')] ?? {}
      const { style = {} } = kind
      const text = textOf(cell, texts, kind)
      const isSeen = text || Object.values(style.borders ?? {}).some(edge => edge !== 'none')
      if (isSeen) contents.push({ row, column, text, style })
    }
  }
  return contents
}

/** The cells of a sheet in reading order, those that hold nothing included. */
function layOut(xml: Document, contents: Content[], pictures: (Place & { url: string })[]) {
  const lastOf = (side: keyof Place) => [...contents, ...pictures].reduce((last, place) => Math.max(last, place[side]), 0)
  const [rows, columns] = [lastOf('row'), lastOf('column')]
  if (rows * columns > MOST_CELLS) throw new Error('The sheet is too large to draw')
  const usual = all(xml, 'sheetFormatPr')[0]

  const widths = Array<number>(columns).fill((number(usual, 'defaultColWidth') || 9) * FIGURE)
  for (const column of all(xml, 'col')) {
    const width = column.getAttribute('hidden') === '1' ? 0 : number(column, 'width') * FIGURE
    widths.fill(width, number(column, 'min') - 1, number(column, 'max'))
  }
  const heights = new Map(all(xml, 'row').map((row, index) => [number(row, 'r') || index + 1, number(row, 'ht')]))
  const heightOf = (row: number) => heights.get(row) || number(usual, 'defaultRowHeight') || 15

  /** By every place that they cover. */
  const areas = new Map<string, ReturnType<typeof areaOf>>()
  for (const { row, column, ...size } of all(xml, 'mergeCell').map(merged => areaOf(merged.getAttribute('ref') ?? ''))) {
    const area = { row, column, rows: Math.min(size.rows, rows - row + 1), columns: Math.min(size.columns, columns - column + 1) }
    for (let index = 0; index < area.rows * area.columns; index++) {
      areas.set(key({ row: row + Math.floor(index / area.columns), column: column + index % area.columns }), area)
    }
  }
  const areaAt = (place: Place) => areas.get(key(place)) ?? { ...place, rows: 1, columns: 1 }

  const contentAt = new Map(contents.map(content => [key(content), content]))
  const placed = pictures.map(picture => ({ url: picture.url, at: key(areaAt(picture)) }))
  const cells = []
  /** The share of its width that the sheet can do with, to be seen as a whole. */
  let share = 0
  for (let index = 0; index < rows * columns; index++) {
    const place = { row: Math.floor(index / columns) + 1, column: index % columns + 1 }
    const area = areaAt(place)
    const position = key(place)
    if (key(area) !== position) continue
    const { text = '', style } = contentAt.get(position) ?? {}
    const width = widths.slice(area.column - 1, area.column - 1 + area.columns).reduce((sum, width) => sum + width, 0)
    if (text && width) share = Math.max(share, leastWidth(text) / width)
    const allFile = placed.filter(({ at }) => at === position)
    cells.push(readCell({
      td_excel_pos: position,
      column_total: area.columns,
      row_total: area.rows,
      min_height: heightOf(place.row) * area.rows * POINT,
      value: widths[place.column - 1] ? text.replace(/[<&]/g, sign => `&#${sign.charCodeAt(0)};`) : '',
      style,
      excel_pos_parameter: allFile.length ? { is_image_upload: 1, default_value: { ...allFile[0], allFile } } : null,
    }))
  }
  return { widths: widths.map(width => width * Math.min(share, 1)), bands: bandsOf(cells, columns) }
}

/** What a spreadsheet looks like, sheet by sheet, as the grid of the forms draws it. */
export async function readSpreadsheet(file: Blob) {
  const { default: JSZip } = await import('jszip')
  const zip = await JSZip.loadAsync(file)
  const BOOK = 'xl/workbook.xml'
  const [book, linkIn] = [await partOf(zip, BOOK), await linksOf(zip, BOOK)]
  const texts = all(await partOf(zip, 'xl/sharedStrings.xml'), 'si').map(textIn)
  const styles = readStyles(await partOf(zip, 'xl/styles.xml'))
  const shown = all(book, 'sheet').filter(sheet => !/hidden/i.test(sheet.getAttribute('state') ?? ''))
  return Promise.all(shown.map(async sheet => {
    const path = linkIn(sheet)
    const xml = await partOf(zip, path)
    const pictures = await readPictures(zip, path, xml)
    return { name: sheet.getAttribute('name') ?? '', ...layOut(xml, readContents(xml, texts, styles), pictures) }
  }))
}
