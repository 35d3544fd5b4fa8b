import { expect, it } from 'vitest'
import { fitted } from './drawPhoto'
import { layOut } from './layout'
import { readSpec, type WatermarkRequest } from './spec'
import { wrapText } from './wrapText'

const fits = (most: number) => (row: string) => Array.from(row).length <= most

it.each([
  ['breaks where a row is full', '钢筋绑扎验收', 4, 0, ['钢筋绑扎', '验收']],
  ['begins no row with a closing mark', '钢筋绑扎，验收', 4, 0, ['钢筋绑', '扎，验收']],
  ['keeps line feeds and drops empty lines', '钢筋\n\n验收', 4, 0, ['钢筋', '验收']],
  ['shortens what is too long', '钢筋绑扎预埋件安装验收', 4, 2, ['钢筋绑扎', '预埋件…']],
  ['leaves an emoji whole', '钢筋👷验收', 3, 0, ['钢筋👷', '验收']],
])('%s', (_, text, width, maxLines, rows) => {
  expect(wrapText({ text, maxLines }, fits(width))).toEqual(rows)
})

const measure = (text: string, fontSize: number) => text.length * fontSize
const photo = { width: 1280, height: 960 }
const layOutFor = (spec: WatermarkRequest, size = photo, logo?: typeof photo) => layOut(readSpec(spec)!, size, measure, logo)

it('finds nothing to draw in blanks', () => {
  expect(readSpec({ title: ' ', lines: ['', { text: '\n' }] })).toBeNull()
})

it('puts plain lines into a box at the lower left, as wide as they need', () => {
  const { box, bands, rows } = layOutFor(['3号楼', '钢筋验收'])
  expect(box).toEqual({ x: 25, y: 829, width: 168, height: 106, radius: 9 })
  expect(bands).toHaveLength(1)
  expect(rows.map(({ x, y }) => [x, y])).toEqual([[47, 845], [47, 888]])
})

it('gives a card its bands, and a cell for a logo that could be loaded', () => {
  const spec = { title: '滨江花园', logo: '/logo.png', lines: ['3号楼'], footer: ['监理单位'] }
  const [withLogo, without] = [layOutFor(spec, photo, { width: 200, height: 100 }), layOutFor(spec)]
  expect(withLogo.box).toMatchObject({ x: 24, width: 634 })
  expect(withLogo.box.y + withLogo.box.height).toBeCloseTo(960 - 24)
  expect(withLogo.logo).toMatchObject({ width: 90.3, height: 45.15 })
  expect(withLogo.rows[0]!.x - without.rows[0]!.x).toBeCloseTo(105)
  expect(without.logo).toBeUndefined()
})

it('writes smaller when a card is higher than the photo', () => {
  const lines = Array.from({ length: 40 }, (_, index) => `第${index}行`)
  const { box, rows } = layOutFor({ title: '滨江花园', lines })
  expect(box.y).toBeGreaterThanOrEqual(24)
  expect(rows.at(-1)!.fontSize).toBeLessThan(25)
})

it.each([
  [4000, 3000, 1280, 960],
  [3000, 4000, 960, 1280],
  [800, 600, 800, 600],
])('fits %i × %i into 1280', (width, height, newWidth, newHeight) => {
  expect(fitted({ width, height }, { maxWidth: 1920, maxSide: 1280 })).toEqual({ width: newWidth, height: newHeight })
})
