import JSZip from 'jszip'
import { FileReply } from './feature'

const main = 'http://schemas.openxmlformats.org'
const parts = {
  '[Content_Types].xml': `<Types xmlns="${main}/package/2006/content-types">
    <Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>
    <Override PartName="/xl/workbook.xml" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.sheet.main+xml"/>
    <Override PartName="/xl/worksheets/sheet1.xml"
      ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.worksheet+xml"/>
  </Types>`,
  '_rels/.rels': `<Relationships xmlns="${main}/package/2006/relationships">
    <Relationship Id="book" Type="${main}/officeDocument/2006/relationships/officeDocument" Target="xl/workbook.xml"/>
  </Relationships>`,
  'xl/workbook.xml': `<workbook xmlns="${main}/spreadsheetml/2006/main" xmlns:r="${main}/officeDocument/2006/relationships">
    <sheets><sheet name="Sheet1" sheetId="1" r:id="sheet"/></sheets>
  </workbook>`,
  'xl/_rels/workbook.xml.rels': `<Relationships xmlns="${main}/package/2006/relationships">
    <Relationship Id="sheet" Type="${main}/officeDocument/2006/relationships/worksheet" Target="worksheets/sheet1.xml"/>
  </Relationships>`,
}

type Cell = string | number
const escaped = (text: string) => text.replace(/[<>&]/g, sign => `&#${sign.charCodeAt(0)};`)
const cell = (value: Cell) => typeof value === 'number'
  ? `<c><v>${value}</v></c>`
  : `<c t="inlineStr"><is><t>${escaped(value)}</t></is></c>`

/** Rows as a spreadsheet to download. */
export async function sheetFile(name: string, rows: Cell[][]) {
  const zip = new JSZip()
  const declaration = '<?xml version="1.0" encoding="UTF-8"?>'
  for (const [path, xml] of Object.entries(parts)) zip.file(path, declaration + xml)
  const data = rows.map(row => `<row>${row.map(cell).join('')}</row>`).join('')
  const sheet = `<worksheet xmlns="${main}/spreadsheetml/2006/main"><sheetData>${data}</sheetData></worksheet>`
  zip.file('xl/worksheets/sheet1.xml', declaration + sheet)
  const bytes = new Uint8Array(await zip.generateAsync({ type: 'arraybuffer' }))
  return new FileReply(bytes, `${name}.xlsx`, 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet')
}
