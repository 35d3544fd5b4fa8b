import { createApp, nextTick, type App, type Component } from 'vue'
import PageStack from './PageStack.vue'
import { startPageStack } from './pages'

let app: App | undefined

/** Runs a component in a page of its own, for unit tests. */
export async function showInPage(component: Component) {
  const place = document.createElement('div')
  app?.unmount()
  app = createApp(PageStack)
  await startPageStack({
    table: { 'pages/test': {}, 'pages/other': {} },
    defaults: { title: '', barColor: '', textColor: '' },
    load: async route => ({ default: route === 'pages/test' ? component : { render: () => null } }),
    entry: 'pages/test',
    exitApp() {},
  })
  app.mount(place)
  await nextTick()
  return place
}

/** Lets everything happen that waits for no timer. */
export const settled = () => new Promise(resolve => setTimeout(resolve))
