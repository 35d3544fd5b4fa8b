import JSZip from 'jszip'

const main = 'http://schemas.openxmlformats.org'
const parts = {
  '[Content_Types].xml': `<Types xmlns="${main}/package/2006/content-types">
    <Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>
    <Default Extension="png" ContentType="image/png"/>
    <Override PartName="/word/document.xml"
      ContentType="application/vnd.openxmlformats-officedocument.wordprocessingml.document.main+xml"/>
  </Types>`,
  '_rels/.rels': `<Relationships xmlns="${main}/package/2006/relationships">
    <Relationship Id="document" Type="${main}/officeDocument/2006/relationships/officeDocument" Target="word/document.xml"/>
  </Relationships>`,
  'word/_rels/document.xml.rels': `<Relationships xmlns="${main}/package/2006/relationships">
    <Relationship Id="picture" Type="${main}/officeDocument/2006/relationships/image" Target="picture.png"/>
  </Relationships>`,
}

const escaped = (text: string) => text.replace(/[<>&]/g, sign => `&#${sign.charCodeAt(0)};`)
const paragraph = (content: string, look = '') => `<w:p><w:pPr><w:spacing w:after="160"/>${look}</w:pPr><w:r>${content}</w:r></w:p>`

/** A Word document: a title, a paragraph for each line, and a PNG picture such as a signature below them. */
export async function wordFile(title: string, lines: string[], picture?: Uint8Array) {
  const body = [
    paragraph(`<w:rPr><w:b/><w:sz w:val="36"/></w:rPr><w:t>${escaped(title)}</w:t>`, '<w:jc w:val="center"/>'),
    ...lines.map(line => paragraph(`<w:t>${escaped(line)}</w:t>`)),
    picture ? paragraph('<w:pict><v:shape style="width:160pt;height:80pt"><v:imagedata r:id="picture"/></v:shape></w:pict>') : '',
    '<w:sectPr><w:pgSz w:w="11906" w:h="16838"/><w:pgMar w:top="1134" w:right="1134" w:bottom="1134" w:left="1134"/></w:sectPr>',
  ]
  const zip = new JSZip()
  for (const [path, xml] of Object.entries(parts)) zip.file(path, `<?xml version="1.0" encoding="UTF-8"?>${xml}`)
  zip.file('word/document.xml', `<?xml version="1.0" encoding="UTF-8"?>
    <w:document xmlns:w="${main}/wordprocessingml/2006/main" xmlns:r="${main}/officeDocument/2006/relationships"
      xmlns:v="urn:schemas-microsoft-com:vml"><w:body>${body.join('')}</w:body></w:document>`)
  zip.file('word/picture.png', picture ?? new Uint8Array())
  return new Uint8Array(await zip.generateAsync({ type: 'arraybuffer' }))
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
