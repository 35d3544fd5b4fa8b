import { onScopeDispose } from 'vue'
import { keepScreenOn } from './appLife'
import { onPhone } from './device'
import { onHide, onShow } from './pages'

/** Lets two fingers enlarge a page while it is on top. */
export function useZoom() {
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]')
  const allow = (scale: number) => {
    if (viewport) viewport.content = viewport.content.replace(/maximum-scale=\d+/, `maximum-scale=${scale}`)
  }
  onShow(() => allow(9))
  onHide(() => allow(1))
}

/** Keeps the screen on while the page is shown: others read it, and nobody touches the phone. */
export function useScreenOn() {
  onShow(() => keepScreenOn(true))
  onHide(() => keepScreenOn(false))
}

/** Turns a phone's page on its side when it is asked to, and back when the page closes. */
export function useSideways() {
  let isTurned = false

  async function turn(orientation: 'landscape' | 'portrait') {
    const { ScreenOrientation } = await import('@capacitor/screen-orientation')
    await ScreenOrientation.lock({ orientation })
    // The app leaves its column and takes the whole width.
    document.documentElement.classList.toggle('sideways', orientation === 'landscape')
  }
  onScopeDispose(() => { if (isTurned) void turn('portrait') })

  return async () => {
    if (isTurned || !onPhone()) return
    isTurned = true
    // A phone that can't turn shows the page upright.
    await turn('landscape').catch(() => {})
  }
}
