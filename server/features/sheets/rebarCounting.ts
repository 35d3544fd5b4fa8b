/*
 * Answers a photo of stacked material with a count, diameters where the model has one, and the
 * photo with circles drawn on it. Nothing is recognised: findObjects derives the marks from the
 * file's size, and both the figures and the picture come from these marks. Nothing is stored.
 */
import { post, type Feature } from '../../feature'
import { Refusal } from '../../refusal'
import { one } from '../../state'
import type { StoredFile } from '../account/files'

const models = [
  { id: 1, name: '钢筋', diameter: 22 },
  { id: 2, name: '钢管', diameter: 48 },
  { id: 3, name: '木方' },
]

export const rebarCounting: Feature = {
  operations: [
    post('v3/app/annotator/modeType', () => models.map(({ id, name }) => ({ id, name }))),
    post('v3/app/annotator/rebarReport', ({ state, params }) => {
      const photo = one(state.files, params.number('xfileid'))
      if (!photo.type.startsWith('image/')) throw new Refusal('只能识别照片')
      // Without mode_type the first model is used. An unknown id isn't refused: it ends without a
      // diameter, like model 3.
      const { diameter } = models.find(({ id }) => id === params.number('mode_type', models[0]!.id)) ?? {}
      // A file of 95 bytes gives 20 + 95 % 30 = 25 marks, in rows of seven from the bottom up.
      // There are at least 20, so the average never divides by zero.
      const marks = findObjects(photo)
      // Spreads the sizes in a cycle of five: 22.0, 22.1, 22.2, 22.3, 22.4, then 22.0 again.
      const diameters = diameter ? marks.map((_, index) => diameter + index % 5 / 10) : []
      const sum = diameters.reduce((total, each) => total + each, 0)
      return {
        total_rectangles: marks.length,
        show_diameter: diameter ? 1 : 0,
        diameter_stats: diameter
          ? { average: (sum / marks.length).toFixed(1), min: Math.min(...diameters).toFixed(1), max: Math.max(...diameters).toFixed(1) }
          : [],
        report_url_base64: draw(photo, marks),
      }
    }),
  ],
}

/** Always the same for the same photo: a bundle, layer upon layer, in a picture of 100 by 100. */
const findObjects = ({ bytes }: StoredFile) =>
  Array.from({ length: 20 + bytes.length % 30 }, (_, index) => ({ x: 14 + index % 7 * 12, y: 86 - Math.floor(index / 7) * 10 }))

/**
 * The viewBox of 100 by 100 matches the coordinates of the marks, so they need no scaling. The
 * photo is embedded as base64, and the whole picture is encoded once more for the data URL.
 */
function draw({ type, bytes }: StoredFile, marks: { x: number; y: number }[]) {
  const circles = marks.map(({ x, y }) => `<circle cx="${x}" cy="${y}" r="4"/>`).join('')
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="1280" height="1280" viewBox="0 0 100 100">
    <image width="100" height="100" href="data:${type};base64,${Buffer.from(bytes).toString('base64')}"/>
    <g fill="none" stroke="red">${circles}</g>
  </svg>`
  return `data:image/svg+xml;base64,${Buffer.from(picture).toString('base64')}`
}
