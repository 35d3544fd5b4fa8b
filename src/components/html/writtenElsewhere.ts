/** What no button of the editor makes, and texts that were written elsewhere keep. */
import { Extension, Mark, Node } from '@tiptap/core'
import { Paragraph } from '@tiptap/extension-paragraph'
import { Subscript } from '@tiptap/extension-subscript'
import { Superscript } from '@tiptap/extension-superscript'
import { Table, TableCell, TableHeader, TableRow } from '@tiptap/extension-table'
import { DOMSerializer } from '@tiptap/pm/model'
import { addressInText } from '@/common/safeHtml'

const plain = (...names: string[]) => Object.fromEntries(names.map(name => [name, { default: null }]))
const tag = { default: null, rendered: false, parseHTML: (element: HTMLElement) => element.localName }
const anyOf = (...tags: string[]) => tags.map(name => ({ tag: name }))

/** These have marks of their own, which a button must be able to take away. */
const marked =
  /(font-weight:\s*(bold|[5-9]00)|font-style:\s*italic|text-decoration[a-z-]*:[^;]*(underline|line-through)|vertical-align:\s*su(b|per))[^;]*;?\s*/gi

const Looks = Extension.create({
  name: 'looks',
  addGlobalAttributes: () => [{
    types: '*',
    attributes: {
      ...plain('align', 'valign', 'width', 'height', 'border', 'cellpadding', 'cellspacing', 'bgcolor', 'color', 'size', 'face', 'dir'),
      style: { default: null, parseHTML: element => element.getAttribute('style')?.replace(marked, '') || null },
    },
  }],
})

const Words = Mark.create({
  name: 'words',
  // One may lie within another.
  excludes: '',
  addAttributes: () => ({ tag }),
  parseHTML: () => anyOf('span', 'font', 'small', 'big', 'mark', 'code', 'kbd', 'cite', 'q', 'ins'),
  renderHTML: ({ mark, HTMLAttributes }) => [mark.attrs.tag, HTMLAttributes, 0],
})

const Link = Mark.create({
  name: 'link',
  // What is typed behind a link doesn't belong to it.
  inclusive: false,
  addAttributes: () => plain('href', 'target'),
  parseHTML: () => anyOf('a[href]'),
  renderHTML: ({ HTMLAttributes }) => ['a', HTMLAttributes, 0],
})

/** They hold either a line of text or blocks of their own. */
const boxes = ['div', 'section', 'article', 'center', 'figure', 'figcaption', 'dl', 'dt', 'dd', 'pre']
const blocks = ['p', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'ul', 'ol', 'blockquote', 'table', 'hr', ...boxes].join()

const Frame = Node.create({
  name: 'frame',
  group: 'block',
  content: 'block+',
  addAttributes: () => ({ tag }),
  parseHTML: () => anyOf(...boxes),
  renderHTML: ({ node, HTMLAttributes }) => [node.attrs.tag, HTMLAttributes, 0],
})

const Line = Paragraph.extend({
  addAttributes: () => ({ tag: { ...tag, default: 'p' } }),
  parseHTML: () => [
    { tag: 'p' },
    ...boxes.map(name => ({
      tag: name,
      getAttrs: (box: HTMLElement) => !box.querySelector(blocks) && null,
      preserveWhitespace: name === 'pre' ? 'full' as const : undefined,
    })),
  ],
  renderHTML: ({ node, HTMLAttributes }) => [node.attrs.tag, HTMLAttributes, 0],
})

const Media = Node.create({
  name: 'media',
  group: 'inline',
  inline: true,
  draggable: true,
  addAttributes: () => ({
    tag,
    src: { default: '', parseHTML: element => (element.querySelector('source') ?? element).getAttribute('src') },
    ...plain('alt', 'controls', 'poster'),
  }),
  parseHTML: () => anyOf('img', 'video', 'audio'),
  renderHTML: ({ node, HTMLAttributes }) => [node.attrs.tag, HTMLAttributes],
  // The text keeps the path that the server gave; only what is seen has the whole address.
  addNodeView: () => ({ node, HTMLAttributes, view }) => DOMSerializer.renderSpec(
    view.dom.ownerDocument,
    [node.attrs.tag, { ...HTMLAttributes, src: addressInText(node.attrs.src) }],
  ),
})

const columnLooks = (column: Element) => Object.fromEntries(['span', 'width', 'style'].map(name => [name, column.getAttribute(name)]))

const WideTable = Table.extend({
  addAttributes: () => ({
    caption: { default: null, rendered: false, parseHTML: table => table.querySelector('caption')?.textContent },
    columns: { default: [], rendered: false, parseHTML: table => Array.from(table.querySelectorAll('col'), columnLooks) },
  }),
  parseHTML: () => [{ tag: 'table' }, { tag: 'caption', ignore: true }],
  renderHTML: ({ node: { attrs: { caption, columns } }, HTMLAttributes }) => [
    'table',
    HTMLAttributes,
    ...(caption ? [['caption', caption]] : []),
    ...(columns.length ? [['colgroup', ...columns.map((column: object) => ['col', column])]] : []),
    ['tbody', 0],
  ],
  addNodeView: null,
})

/** Nobody drags the columns, so the cells needn't know their width. */
const cell = {
  addAttributes: () => ({
    colspan: { default: 1 },
    rowspan: { default: 1 },
    colwidth: { default: null, rendered: false, parseHTML: () => null },
  }),
}

export const writtenElsewhere = [
  Looks, Words, Link, Line, Frame, Media, Subscript, Superscript, WideTable, TableRow, TableHeader.extend(cell), TableCell.extend(cell),
]
