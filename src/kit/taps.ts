const DOUBLE_TAP_MS = 300
/** About the size of a control: the taps of one finger lie nearer. */
const NEAR_PX = 44

const TEXT_FIELDS = 'input, textarea, [contenteditable]'

const controlAround = (element: Element) => element.closest('button, a, input, textarea, [role]') ?? element

/** What has gone, is closing or is covered takes none. */
function takesTaps(control: Element) {
  const { left, top, right, bottom } = control.getBoundingClientRect()
  const middle = (start: number, end: number, screen: number) => (Math.max(start, 0) + Math.min(end, screen)) / 2
  return control.contains(document.elementFromPoint(middle(left, right, innerWidth), middle(top, bottom, innerHeight)))
}

function drop(event: Event) {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/**
 * One tap, one thing: the second half of a double tap is meant for what the first half touched. When that has made way
 * for something else (a sheet, a question, another page), the second half is dropped, or it would press what nobody has
 * seen yet. Whatever opens or closes need not know of it.
 */
export function guardTaps() {
  let tap = { control: document.documentElement as Element, x: 0, y: 0, time: -Infinity }
  let key = { control: tap.control, time: -Infinity }

  window.addEventListener('click', event => {
    // Pressed by a key or a script, which have no place.
    if (!event.detail) return
    const { clientX: x, clientY: y, timeStamp: time } = event
    const target = event.target as Element
    const isNear = time - tap.time < DOUBLE_TAP_MS && Math.hypot(x - tap.x, y - tap.y) < NEAR_PX
    // A mouse counts its clicks itself.
    const isSecondHalf = isNear && (event.detail > 1 || (event as PointerEvent).pointerType !== 'mouse')
    const isLost = isSecondHalf && !tap.control.contains(target) && !takesTaps(tap.control)
    tap = { control: isLost ? tap.control : controlAround(target), x, y, time }
    if (isLost) drop(event)
  }, true)

  window.addEventListener('keydown', event => {
    const target = event.target as Element
    if (!['Enter', ' '].includes(event.key) || target.matches(TEXT_FIELDS)) return
    const isAgain = event.repeat || event.timeStamp - key.time < DOUBLE_TAP_MS
    // The focus is still there, or went to the dialog that has opened; whoever moved it on has seen where.
    const isSecondHalf = isAgain && (target === key.control || target.matches('[role=dialog]'))
    const isLost = isSecondHalf && !takesTaps(key.control)
    key = { control: isLost ? key.control : target, time: event.timeStamp }
    if (isLost) drop(event)
  }, true)
}
