import { expect, test } from 'vitest'
import type { PageSettings } from '@/kit/pages'
import { pageTable } from './pages'

const entries = Object.entries<PageSettings>(pageTable)
const settings = Object.values<PageSettings>(pageTable)

test('the page table is complete', () => {
  const folders: Record<string, number> = {}
  for (const [route] of entries) {
    const folder = route.split('/').length > 2 ? route.split('/')[1]! : ''
    folders[folder] = (folders[folder] ?? 0) + 1
  }
  expect(folders).toEqual({
    user: 73, agree: 2, feedback: 3, share: 1, '': 2, dev: 5, vek: 1, person: 17, search: 5, coordinate: 2,
    officelocation: 6, project: 43, production: 10, building: 5, formTemplates: 2, rebarReport: 2, matchingmeter: 1,
    journal: 12, report: 6, material: 36, supplier: 1, card: 13, equip: 15, yield: 3, superAdmin: 10, cost: 4,
    invoice: 1, wages: 21, notice: 7, commercial: 6, contract: 3, agreement: 4, kwel: 11,
  })
})

test.each([
  ['a shared bar', 73, settings.filter(({ bar }) => bar === 'navbar')],
  ['a bar of the control kit', 69, settings.filter(({ bar }) => bar === 'kit')],
  ['no bar', 8, settings.filter(({ bar }) => bar === 'none')],
  ['dark text', 36, settings.filter(({ darkText }) => darkText)],
  ['a bar of its own colour', 1, settings.filter(({ barColor }) => barColor)],
  ['a button', 6, settings.filter(({ buttons }) => buttons?.length === 1)],
  ['refresh', 4, settings.filter(({ refresh }) => refresh)],
  ['the default title', 35, settings.filter(({ title }) => title === undefined)],
  ['an empty title', 71, settings.filter(({ title }) => title === '')],
  ['nothing to show', 14, settings.filter(({ blank }) => blank)],
  ['the end of the app behind it', 1, settings.filter(({ quit }) => quit)],
])('pages with %s: %i', (_, count, pages) => expect(pages).toHaveLength(count))
