import { onMounted, onScopeDispose, shallowRef, watch, type ShallowRef } from 'vue'
import { keepScreenOn } from './appLife'
import { onPhone, windowWidth } from './device'
import { readFingers } from './fingers'
import { onHide, onShow } from './pages'

const MOST_ZOOM = 9

/**
 * Two fingers make what scrolls in a frame larger, or smaller until all its width is in sight. It is drawn anew by the factor
 * that comes back, so that texts stay sharp.
 */
export function useZoom(frame: Readonly<ShallowRef<HTMLElement | null>>) {
  const zoom = shallowRef(1)

  onMounted(() => {
    const view = frame.value!
    const content = view.firstElementChild as HTMLElement
    let start: ReturnType<typeof readFingers> | undefined
    let factor = 1
    let held: Element | null = null
    let place = content.getBoundingClientRect()

    function hold(event: TouchEvent) {
      if (event.touches.length !== 2) return
      event.preventDefault()
      start = readFingers(event, content)
      const { left, top } = content.getBoundingClientRect()
      held = document.elementFromPoint(left + start.x, top + start.y)
      content.style.transformOrigin = `${start.x}px ${start.y}px`
    }
    function spread(event: TouchEvent) {
      if (!start || event.touches.length !== 2) return
      event.preventDefault()
      const wanted = readFingers(event, content).distance / start.distance
      factor = Math.max(view.clientWidth / content.offsetWidth, Math.min(MOST_ZOOM / zoom.value, wanted))
      content.style.transform = `scale(${factor})`
    }
    function release() {
      if (!start || !held) return
      start = undefined
      place = held.getBoundingClientRect()
      content.style.transform = ''
      zoom.value *= factor
      factor = 1
    }

    /** What lies under the fingers stays there. */
    function stay() {
      const { left, top } = held!.getBoundingClientRect()
      view.scrollBy(left - place.left, top - place.top)
    }
    watch(zoom, async () => {
      stay()
      // Rows above that come into sight by this move the others.
      for (let frame = 0; frame < 3; frame++) {
        await new Promise(requestAnimationFrame)
        stay()
      }
    }, { flush: 'post' })

    view.addEventListener('touchstart', hold, { passive: false })
    view.addEventListener('touchmove', spread, { passive: false })
    view.addEventListener('touchend', release)
    view.addEventListener('touchcancel', release)
  })
  return zoom
}

/** How wide the app is, in px: phones are turned and folded. */
export function useWidth() {
  const width = shallowRef(windowWidth())
  const follow = () => { width.value = windowWidth() }
  window.addEventListener('resize', follow)
  onScopeDispose(() => window.removeEventListener('resize', follow))
  return width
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
