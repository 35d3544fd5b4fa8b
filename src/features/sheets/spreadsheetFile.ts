import type JSZip from 'jszip'
import { m } from '@/common/m'
import { dataAddress } from '@/kit/files'
import type { FormCell } from './cell'

/** What the parts of a spreadsheet file say, each in its own words. */

export type Style = NonNullable<FormCell['style']>
export type Styles = ReturnType<typeof readStyles>

export const all = (node: Document | Element | undefined, name: string) => [...node?.querySelectorAll(name) ?? []]
export const number = (node: Element | undefined, name: string) => Number(node?.getAttribute(name))

/** A text without the readings that stand above its signs. */
export const textIn = (node: Element) =>
  all(node, 't').map(({ parentElement, textContent }) => (parentElement!.localName === 'rPh' ? '' : textContent)).join('')

export const partOf = async (zip: JSZip, path = '') =>
  new DOMParser().parseFromString(await zip.file(path)?.async('text') ?? '<none/>', 'application/xml')

/** Where the parts lie that another one names by numbers. */
export async function linksOf(zip: JSZip, path: string) {
  const links = all(await partOf(zip, path.replace(/[^/]*$/, '_rels/$&.rels')), 'Relationship')
  const placeOf = (target: string) => decodeURI(new URL(target, `file:///${path}`).pathname.slice(1))
  const places = new Map(links.map(link => [link.getAttribute('Id'), placeOf(link.getAttribute('Target') ?? '')]))
  return (node: Element | undefined, name = 'id') =>
    places.get([...node?.attributes ?? []].find(attribute => attribute.name.endsWith(`:${name}`))?.value ?? '') ?? ''
}

const usualFormats: Record<number, string> = { 1: '0', 2: '0.00', 3: '#,##0', 4: '#,##0.00', 9: '0%', 10: '0.00%' }
const isUsualDate = (id: number) => (id >= 14 && id <= 22) || (id >= 27 && id <= 36) || (id >= 45 && id <= 58)

/** A number as its format shows it. Times are days since the end of 1899. */
export function shownNumber(value: number, formatId: number, format = usualFormats[formatId] ?? '') {
  const pattern = format === 'General' ? '' : format.replace(/"[^"]*"|\[[^\]]*\]|\\./g, '')
  if (isUsualDate(formatId) || /[ymdhs]/i.test(pattern)) {
    const minutes = Math.round((value % 1) * 1440)
    const written = value < 1 ? 'HH:mm' : minutes ? 'YYYY-MM-DD HH:mm' : 'YYYY-MM-DD'
    return m('1899-12-30').add(Math.floor(value), 'day').add(minutes, 'minute').format(written)
  }
  const isShare = pattern.includes('%')
  const decimals = /\.(0+)/.exec(pattern)?.[1]!.length ?? 0
  return (isShare ? value * 100 : value).toLocaleString('en', {
    useGrouping: pattern.includes(','), minimumFractionDigits: decimals, maximumFractionDigits: pattern ? decimals : 10,
  }) + (isShare ? '%' : '')
}

const places: Record<string, string | undefined> = {
  left: 'flex-start', top: 'flex-start', center: 'center', right: 'flex-end', bottom: 'flex-end',
}

/** How cells look, in the order in which they name it. */
export function readStyles(xml: Document) {
  const kindsIn = (name: string) => [...all(xml, name)[0]?.children ?? []]
  const [fonts, borders] = [kindsIn('fonts'), kindsIn('borders')]
  const formats = new Map(all(xml, 'numFmt').map(format => [number(format, 'numFmtId'), format.getAttribute('formatCode') ?? '']))
  return kindsIn('cellXfs').map(kind => {
    const [font, border, formatId] = [fonts[number(kind, 'fontId')], borders[number(kind, 'borderId')], number(kind, 'numFmtId')]
    const alignment = all(kind, 'alignment')[0]
    const horizontal = alignment?.getAttribute('horizontal') ?? ''
    const style: Style = {
      font: { bold: all(font, 'b').length, size: number(all(font, 'sz')[0], 'val'), horizontal },
      alignment: { horizontal: places[horizontal], vertical: places[alignment?.getAttribute('vertical') ?? 'bottom'] },
      borders: Object.fromEntries([...border?.children ?? []].map(edge => [edge.localName, edge.getAttribute('style') ?? 'none'])),
    }
    return { style, formatId, format: formats.get(formatId) }
  })
}

/** The pictures of a sheet, and where their upper left corners lie. */
export async function readPictures(zip: JSZip, sheetPath: string, sheet: Document) {
  const path = (await linksOf(zip, sheetPath))(all(sheet, 'drawing')[0])
  const [drawing, linkIn] = [await partOf(zip, path), await linksOf(zip, path)]
  const pictures = all(drawing, 'from').map(async from => {
    const picture = await zip.file(linkIn(all(from.parentElement!, 'blip')[0], 'embed'))?.async('blob')
    const [row, column] = ['row', 'col'].map(name => Number(all(from, name)[0]?.textContent) + 1) as [number, number]
    return picture && { row, column, url: await dataAddress(picture) }
  })
  return (await Promise.all(pictures)).filter(picture => picture !== undefined)
}
