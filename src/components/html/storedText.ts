import { DOMParser as Reader, DOMSerializer, Fragment, type Node, type Schema } from '@tiptap/pm/model'
import { harmlessPage } from '@/common/safeHtml'

/** Between HTML as it is stored and the editor's nodes. A block that nobody touches stays as it was written. */
export function storedText(schema: Schema) {
  const reader = Reader.fromSchema(schema)
  const writer = DOMSerializer.fromSchema(schema)
  const page = new DOMParser().parseFromString('', 'text/html')
  const written = new WeakMap<Node, string>()

  function read(html: string) {
    const source = harmlessPage(html)
    const parts = Array.from(source.childNodes, part => (part instanceof Element ? part.outerHTML : ''))
    source.querySelectorAll('br').forEach(dropClosingBreak)

    const bounds = Array.from({ length: parts.length + 1 }, (_, offset) => ({ node: source, offset, pos: 0 }))
    const text = reader.parse(source, { findPositions: bounds })
    parts.forEach((part, index) => {
      const start = bounds[index]!.pos
      const node = text.nodeAt(start)
      if (part && node?.nodeSize === bounds[index + 1]!.pos - start) written.set(node, part)
    })
    return text.content
  }

  function writeBlock(block: Node) {
    const place = page.createElement('body')
    writer.serializeFragment(Fragment.from(withVisibleBlanks(block)), { document: page }, place)
    place.querySelectorAll('p, div').forEach(tidyLine)
    return place.innerHTML
  }

  return {
    read,
    write: (text: Node) =>
      text.children.every(isEmptyLine) ? '' : text.children.map(block => written.get(block) ?? writeBlock(block)).join(''),
  }
}

const isEmptyLine = (block: Node) => block.isTextblock && block.childCount === 0

/** A break at the end of a line isn't seen, and would be a line of its own in the editor. */
function dropClosingBreak(lineBreak: Element) {
  let end = lineBreak
  while (!end.nextSibling && end.parentElement?.matches('span, font, strong, b, em, i, u, a')) end = end.parentElement
  if (!end.nextSibling) lineBreak.remove()
}

function tidyLine(line: Element) {
  // An empty line needs a break to be seen.
  if (!line.hasChildNodes()) line.innerHTML = '<br>'
  // The editor puts a paragraph around every text in a cell or a list.
  if (line.matches('li > :only-child, td > :only-child, th > :only-child') && !line.attributes.length) line.replaceWith(...line.childNodes)
}

/** HTML swallows a blank at the edge of a line and beside another one, unless it is told to keep it. */
function withVisibleBlanks(node: Node): Node {
  if (!node.isTextblock) return node.copy(Fragment.from(node.children.map(withVisibleBlanks)))
  const line = node.textBetween(0, node.content.size, '', leaf => (leaf.type.name === 'hardBreak' ? '\n' : '.'))
    .replace(/ (?=[ \n]|$)|^ /gm, '\u00a0')
  let start = 0
  return node.copy(Fragment.from(node.children.map(part => {
    const text = line.slice(start, start += part.nodeSize)
    return part.isText ? part.type.schema.text(text, part.marks) : part
  })))
}
