import JSZip from 'jszip'
import { escaped, OOXML, officeFile } from './officeFile'

const parts = {
  '[Content_Types].xml': `<Types xmlns="${OOXML}/package/2006/content-types">
    <Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>
    <Default Extension="png" ContentType="image/png"/>
    <Override PartName="/word/document.xml"
      ContentType="application/vnd.openxmlformats-officedocument.wordprocessingml.document.main+xml"/>
  </Types>`,
  '_rels/.rels': `<Relationships xmlns="${OOXML}/package/2006/relationships">
    <Relationship Id="document" Type="${OOXML}/officeDocument/2006/relationships/officeDocument" Target="word/document.xml"/>
  </Relationships>`,
  'word/_rels/document.xml.rels': `<Relationships xmlns="${OOXML}/package/2006/relationships">
    <Relationship Id="picture" Type="${OOXML}/officeDocument/2006/relationships/image" Target="picture.png"/>
  </Relationships>`,
}

const paragraph = (content: string, look = '') => `<w:p><w:pPr><w:spacing w:after="160"/>${look}</w:pPr><w:r>${content}</w:r></w:p>`

/** A Word document: a title, a paragraph for each line, and a PNG picture such as a signature below them. */
export async function wordFile(title: string, lines: string[], picture?: Uint8Array) {
  const body = [
    paragraph(`<w:rPr><w:b/><w:sz w:val="36"/></w:rPr><w:t>${escaped(title)}</w:t>`, '<w:jc w:val="center"/>'),
    ...lines.map(line => paragraph(`<w:t>${escaped(line)}</w:t>`)),
    picture ? paragraph('<w:pict><v:shape style="width:160pt;height:80pt"><v:imagedata r:id="picture"/></v:shape></w:pict>') : '',
    '<w:sectPr><w:pgSz w:w="11906" w:h="16838"/><w:pgMar w:top="1134" w:right="1134" w:bottom="1134" w:left="1134"/></w:sectPr>',
  ]
  const document = `<w:document xmlns:w="${OOXML}/wordprocessingml/2006/main" xmlns:v="urn:schemas-microsoft-com:vml"
    xmlns:r="${OOXML}/officeDocument/2006/relationships"><w:body>${body.join('')}</w:body></w:document>`
  return officeFile({ ...parts, 'word/document.xml': document, 'word/picture.png': picture ?? new Uint8Array() })
}

/** The text of each paragraph. */
export async function readWord(bytes: Uint8Array) {
  const document = (await JSZip.loadAsync(bytes)).file('word/document.xml')
  const xml = await document?.async('string') ?? ''
  const text = (part: string) => [...part.matchAll(/<w:t[^>]*>([^<]*)</g)].map(([, piece]) => piece).join('')
    .replace(/&#(\d+);/g, (_, code: string) => String.fromCharCode(Number(code)))
    .replace(/&lt;/g, '<').replace(/&gt;/g, '>').replace(/&amp;/g, '&')
  return xml.split('</w:p>').map(text).filter(Boolean)
}

export const WORD_TYPE = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'
