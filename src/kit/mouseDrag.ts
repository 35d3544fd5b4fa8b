import type { Directive } from 'vue'

const SLIP_PX = 10

/** `v-mouse-drag`: a mouse does what a finger does, for controls that only know touches. */
export const vMouseDrag: Directive<HTMLElement, void> = {
  mounted(element) {
    let start: PointerEvent
    let wasDragged = false

    const tell = (type: string, touches: PointerEvent[]) =>
      start.target!.dispatchEvent(Object.assign(new Event(type, { bubbles: true, cancelable: true }), { touches }))

    function move(event: PointerEvent) {
      wasDragged ||= Math.hypot(event.clientX - start.clientX, event.clientY - start.clientY) > SLIP_PX
      tell('touchmove', [event])
    }
    function end() {
      window.removeEventListener('pointermove', move)
      window.removeEventListener('pointerup', end)
      tell('touchend', [])
      // Only the click that comes at once belongs to the drag.
      setTimeout(() => { wasDragged = false })
    }

    element.addEventListener('pointerdown', event => {
      if (event.pointerType !== 'mouse' || event.button !== 0) return
      start = event
      tell('touchstart', [event])
      window.addEventListener('pointermove', move)
      window.addEventListener('pointerup', end)
    })
    // The browser would take a picture along, and end every drag with a click.
    element.addEventListener('dragstart', event => event.preventDefault())
    element.addEventListener('click', event => { if (wasDragged) event.stopPropagation() }, { capture: true })
  },
}
