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
    defaults: { title: '', barColor: '', textColor: '' },
    load: async route => ({ settings: {}, component: route === 'pages/test' ? component : undefined }),
    entry: 'pages/test',
    leaveApp() {},
  })
  app.mount(place)
  await nextTick()
  return place
}

/** Lets everything happen that waits for no timer. */
export const settled = () => new Promise(resolve => setTimeout(resolve))
