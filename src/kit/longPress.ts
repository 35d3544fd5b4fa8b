import type { Directive } from 'vue'

const LONG_MS = 450
const SLIP_PX = 10

type Handler = () => void

const handlers = new WeakMap<HTMLElement, Handler>()

/** `v-long-press`: runs when a finger rests on the element. Lifting it then isn't a tap any more. */
export const vLongPress: Directive<HTMLElement, Handler> = {
  mounted(element, { value }) {
    handlers.set(element, value)
    let timer: ReturnType<typeof setTimeout>
    let start = { x: 0, y: 0 }
    let wasLong = false

    element.addEventListener('pointerdown', ({ clientX: x, clientY: y }) => {
      start = { x, y }
      wasLong = false
      clearTimeout(timer)
      timer = setTimeout(() => {
        wasLong = true
        handlers.get(element)!()
      }, LONG_MS)
    })
    element.addEventListener('pointermove', ({ clientX, clientY }) => {
      if (Math.hypot(clientX - start.x, clientY - start.y) > SLIP_PX) clearTimeout(timer)
    })
    for (const end of ['pointerup', 'pointercancel', 'pointerleave']) {
      element.addEventListener(end, () => clearTimeout(timer))
    }
    element.addEventListener('click', event => {
      if (wasLong) event.stopImmediatePropagation()
      wasLong = false
    }, { capture: true })
    element.addEventListener('contextmenu', event => event.preventDefault())
  },
  updated(element, { value }) {
    handlers.set(element, value)
  },
}
