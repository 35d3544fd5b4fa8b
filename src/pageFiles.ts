import type { Component } from 'vue'

const files = import.meta.glob<{ default: Component }>('./pages/**/*.vue')

/** Every page's file by its route. */
export const pageFiles: Record<string, () => Promise<{ default: Component }>> = {
  ...Object.fromEntries(Object.entries(files).map(([path, load]) => [path.slice(2, -4), load])),
  // The one route outside `pages`.
  'components/vek/Download': () => import('./components/upload/DownloadPage.vue'),
}
