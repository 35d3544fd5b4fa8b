import { FileReply } from './feature'
import { escaped, OOXML, officeFile } from './officeFile'

const parts = {
  '[Content_Types].xml': `<Types xmlns="${OOXML}/package/2006/content-types">
    <Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>
    <Override PartName="/xl/workbook.xml" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.sheet.main+xml"/>
    <Override PartName="/xl/styles.xml" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.styles+xml"/>
    <Override PartName="/xl/worksheets/sheet1.xml"
      ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.worksheet+xml"/>
  </Types>`,
  '_rels/.rels': `<Relationships xmlns="${OOXML}/package/2006/relationships">
    <Relationship Id="book" Type="${OOXML}/officeDocument/2006/relationships/officeDocument" Target="xl/workbook.xml"/>
  </Relationships>`,
  'xl/workbook.xml': `<workbook xmlns="${OOXML}/spreadsheetml/2006/main" xmlns:r="${OOXML}/officeDocument/2006/relationships">
    <sheets><sheet name="Sheet1" sheetId="1" r:id="sheet"/></sheets>
  </workbook>`,
  'xl/_rels/workbook.xml.rels': `<Relationships xmlns="${OOXML}/package/2006/relationships">
    <Relationship Id="sheet" Type="${OOXML}/officeDocument/2006/relationships/worksheet" Target="worksheets/sheet1.xml"/>
    <Relationship Id="styles" Type="${OOXML}/officeDocument/2006/relationships/styles" Target="styles.xml"/>
  </Relationships>`,
  // The second look is that of a printed form.
  'xl/styles.xml': `<styleSheet xmlns="${OOXML}/spreadsheetml/2006/main">
    <fonts><font><sz val="11"/></font></fonts>
    <fills><fill/></fills>
    <borders>
      <border/>
      <border><left style="thin"/><right style="thin"/><top style="thin"/><bottom style="thin"/></border>
    </borders>
    <cellXfs>
      <xf/>
      <xf borderId="1"><alignment horizontal="center" vertical="center" wrapText="1"/></xf>
    </cellXfs>
  </styleSheet>`,
}

type Cell = string | number
const cell = (value: Cell, look: number) => typeof value === 'number'
  ? `<c s="${look}"><v>${value}</v></c>`
  : `<c s="${look}" t="inlineStr"><is><t>${escaped(value)}</t></is></c>`

/** Rows as a spreadsheet to download. With `merged` areas, such as "A1:C2", they are a ruled form. */
export async function sheetFile(name: string, rows: Cell[][], merged: string[] = []) {
  const data = rows.map(row => `<row>${row.map(value => cell(value, merged.length ? 1 : 0)).join('')}</row>`).join('')
  const areas = merged.length ? `<mergeCells>${merged.map(area => `<mergeCell ref="${area}"/>`).join('')}</mergeCells>` : ''
  const sheet = `<worksheet xmlns="${OOXML}/spreadsheetml/2006/main"><sheetData>${data}</sheetData>${areas}</worksheet>`
  const bytes = await officeFile({ ...parts, 'xl/worksheets/sheet1.xml': sheet })
  return new FileReply(bytes, `${name}.xlsx`, 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet')
}
