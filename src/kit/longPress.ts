import type { Directive } from 'vue'

const LONG_MS = 450
const SLIP_PX = 10

type Handler = () => void

const handlers = new WeakMap<HTMLElement, Handler>()

/** Lifting the finger isn't a tap any more, whatever lies under it by then. */
function swallowTap() {
  const swallow = (event: Event) => event.stopImmediatePropagation()
  window.addEventListener('click', swallow, { capture: true, once: true })
  window.addEventListener('pointerdown', () => window.removeEventListener('click', swallow, true), { capture: true, once: true })
}

/** `v-long-press`: runs when a finger rests on the element. */
export const vLongPress: Directive<HTMLElement, Handler> = {
  mounted(element, { value }) {
    handlers.set(element, value)
    let timer: ReturnType<typeof setTimeout>
    let start = { x: 0, y: 0 }

    element.addEventListener('pointerdown', ({ clientX: x, clientY: y, isPrimary }) => {
      start = { x, y }
      clearTimeout(timer)
      // Two fingers are about to pinch.
      if (!isPrimary) return
      timer = setTimeout(() => {
        swallowTap()
        handlers.get(element)!()
      }, LONG_MS)
    })
    element.addEventListener('pointermove', ({ clientX, clientY }) => {
      if (Math.hypot(clientX - start.x, clientY - start.y) > SLIP_PX) clearTimeout(timer)
    })
    for (const end of ['pointerup', 'pointercancel', 'pointerleave']) {
      element.addEventListener(end, () => clearTimeout(timer))
    }
    element.addEventListener('contextmenu', event => event.preventDefault())
    // iOS raises its own menu for pictures without that event.
    element.style.setProperty('-webkit-touch-callout', 'none')
  },
  updated(element, { value }) {
    handlers.set(element, value)
  },
}
