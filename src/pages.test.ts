import { expect, test } from 'vitest'
import type { PageSettings } from '@/kit/pages'
import { pageTable } from './pages'

test('each page has its file, and each file its page', () => {
  const files = Object.keys(import.meta.glob('./pages/**/*.vue')).map(path => path.slice(2, -4))
  const drawn = Object.entries<PageSettings>(pageTable).filter(([, { blank }]) => !blank).map(([route]) => route)
  // The one route outside `pages`.
  expect(drawn.sort()).toEqual(['components/vek/Download', ...files].sort())
})
