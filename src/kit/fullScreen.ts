import { createApp, watch, type Component } from 'vue'
import { topPage } from './pages'

/** Lays a camera or the like over the page until it ends by itself. The back key cancels it, and so does a page that a message opens. */
export function showFullScreen<T>(content: Component, cancelled: T, props: object = {}): Promise<T> {
  const place = document.createElement('div')
  const backKeys = topPage.value?.hooks.backKey ?? []

  return new Promise(resolve => {
    const end = (result: T) => {
      stopWatching()
      backKeys.splice(backKeys.indexOf(cancel), 1)
      screen.unmount()
      place.remove()
      resolve(result)
    }
    const cancel = () => {
      end(cancelled)
      return true
    }
    const stopWatching = watch(topPage, cancel)
    const screen = createApp(content, { ...props, onEnd: end, onCancel: cancel })
    backKeys.push(cancel)
    document.getElementById('app')!.append(place)
    screen.mount(place)
  })
}
