const DOUBLE_TAP_MS = 300
/** About the size of a control: the taps of one finger lie nearer. */
const NEAR_PX = 44

/** Nobody has read sooner what has just come up. */
const READ_MS = 800
/** By then a sheet that slides in has all but arrived. */
const COMING_MS = 250
/** What a finger touches around its spot. */
const TOUCHED = [[0, 0], [-22, 0], [22, 0], [0, -22], [0, 22]] as const

const TEXT_FIELDS = 'input, textarea, [contenteditable]'
/** What the control kit makes of plain elements, which take no keys by themselves. */
const PRESSED = ['button', 'checkbox', 'link', 'option', 'radio', 'switch', 'tab']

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

const wordsOf = (control: Element) => control.textContent.replace(/\d+/g, '')

/** Where the last tap fell, and what it touched. */
let tap = { control: document.documentElement as Element, words: '', x: -NEAR_PX, y: -NEAR_PX, time: -Infinity }

let touchedAt = -Infinity
for (const kind of ['click', 'keydown', 'input']) window.addEventListener(kind, () => { touchedAt = performance.now() }, true)
/** Whether the user has tapped or typed anything since then. */
export const hasTouchedSince = (time: number) => touchedAt >= time

let typedAt = -Infinity
window.addEventListener('input', () => { typedAt = performance.now() }, true)
export const hasTypedSince = (time: number) => typedAt >= time

/** A control takes no tap for a while; one that can't have been read yet looks so. */
function hold(control: Element, mark: 'data-coming' | 'data-unread', ms: number) {
  if (control.matches('[aria-disabled=true]')) return
  control.setAttribute(mark, '')
  control.setAttribute('aria-disabled', 'true')
  setTimeout(() => {
    control.removeAttribute(mark)
    control.removeAttribute('aria-disabled')
  }, ms)
}

/** The controls of an area that lie under a finger. */
function holdUnder(finger: { x: number; y: number }, area: Element, ms: number) {
  for (const [right, down] of TOUCHED) {
    const touched = document.elementFromPoint(finger.x + right, finger.y + down)
    const control = touched && controlAround(touched)
    // Beside the buttons of a sheet that is the sheet itself, with all its options.
    if (control && area.contains(control)) hold(control, 'data-unread', ms)
  }
}

/**
 * What sends at once mustn't be pressed by a tap that was meant for what stood there before. The style sheet lets a
 * short animation run in it: the one sign that something has come into sight, however it came.
 */
function guardWhatSends() {
  window.addEventListener('animationstart', ({ animationName, target }) => {
    if (animationName !== 'come-into-sight') return
    const finger = tap
    const area = target as Element
    holdUnder(finger, area, READ_MS)
    // Only once a page or sheet stands it can be told which of its buttons have come to lie under the finger.
    for (const button of area.querySelectorAll('button')) hold(button, 'data-coming', COMING_MS)
    setTimeout(() => holdUnder(finger, area, READ_MS - COMING_MS), COMING_MS)
  })
}

/**
 * One tap, one thing: the second half of a double tap is meant for what the first half touched. When that has made way
 * for something else (a sheet, a question, another page), the second half is dropped, or it would press what nobody has
 * seen yet. The same when a button has changed its words meanwhile. Whatever opens or closes need not know of it.
 */
export function guardTaps() {
  let key = { control: tap.control, time: -Infinity }
  guardWhatSends()
  // A slow phone hears taps late: one from before a page or sheet could be seen was meant for what stood there until then.
  let seenAt = -Infinity
  window.addEventListener('animationstart', ({ target }) => {
    if ((target as Element).matches('.page, .van-overlay')) seenAt = performance.now()
  })

  window.addEventListener('click', event => {
    // Pressed by a key or a script, which have no place.
    if (!event.detail) return
    const { clientX: x, clientY: y, timeStamp: time } = event
    const target = event.target as Element
    const isNear = time - tap.time < DOUBLE_TAP_MS && Math.hypot(x - tap.x, y - tap.y) < NEAR_PX
    // A mouse counts its clicks itself.
    const isSecondHalf = isNear && (event.detail > 1 || (event as PointerEvent).pointerType !== 'mouse')
    const hasChanged = () => (tap.control.contains(target) ? wordsOf(tap.control) !== tap.words : !takesTaps(tap.control))
    const isLost = target.closest('[data-unread], [data-coming]') !== null || time < seenAt || (isSecondHalf && hasChanged())
    const control = isLost ? tap.control : controlAround(target)
    tap = { control, words: isLost ? tap.words : wordsOf(control), x, y, time }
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

/** Whoever sits at a computer may leave the mouse alone: enter and space press everything, and arrows lead along tabs. */
export function pressByKeys() {
  window.addEventListener('keydown', event => {
    const target = event.target as HTMLElement
    const role = target.getAttribute('role') ?? ''
    if (event.defaultPrevented || !PRESSED.includes(role) || target.matches('button, a')) return
    const beside = { ArrowLeft: target.previousElementSibling, ArrowRight: target.nextElementSibling }[event.key]
    const pressed = ['Enter', ' '].includes(event.key) ? target : role === 'tab' && beside?.matches('[role=tab]') && beside
    if (!pressed) return
    event.preventDefault()
    if (!event.repeat) (pressed as HTMLElement).click()
    ;(pressed as HTMLElement).focus()
  })
}
