import type { Component } from 'vue'
import type { PageSettings } from '@/kit/pages'
import { pageTable } from './pages'

const files = import.meta.glob<{ default: Component }>('./pages/**/*.vue')

export async function loadPage(route: string) {
  const settings: PageSettings | false = Object.hasOwn(pageTable, route) && pageTable[route as keyof typeof pageTable]
  if (!settings) return
  if (settings.blank) return { settings }
  // The one route outside `pages`.
  const load = route === 'components/vek/Download' ? () => import('./components/upload/DownloadPage.vue') : files[`./${route}.vue`]
  return load && { settings, component: (await load()).default }
}
