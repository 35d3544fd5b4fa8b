const MAX_ZOOM = 4

/** Keeps the document as wide as the screen, and lets two fingers enlarge it. */
export function zoomWithFingers(view: HTMLElement, paper: HTMLElement) {
  const pages = paper.querySelector<HTMLElement>('.office-docx-wrapper')!
  let zoom = 1
  /** What the fingers hold: the spot between them, in the document's own measure, and how it all began. */
  let pinch: { x: number; y: number; distance: number; zoom: number } | undefined

  function place() {
    pages.style.width = `${view.clientWidth}px`
    // A scaled text is drawn less sharply.
    pages.style.transform = zoom > 1 ? `scale(${zoom})` : ''
    paper.style.width = `${view.clientWidth * zoom}px`
    paper.style.height = `${pages.offsetHeight * zoom}px`
  }

  const watch = new ResizeObserver(place)
  watch.observe(pages)
  watch.observe(view)

  function start(event: TouchEvent) {
    if (event.touches.length !== 2) return
    event.preventDefault()
    const { x, y, distance } = readFingers(event)
    pinch = { x: (view.scrollLeft + x) / zoom, y: (view.scrollTop + y) / zoom, distance, zoom }
  }

  function move(event: TouchEvent) {
    if (!pinch || event.touches.length !== 2) return
    event.preventDefault()
    const { x, y, distance } = readFingers(event)
    zoom = Math.min(MAX_ZOOM, Math.max(1, (pinch.zoom * distance) / pinch.distance))
    place()
    view.scrollTo(pinch.x * zoom - x, pinch.y * zoom - y)
  }

  function end({ touches }: TouchEvent) {
    if (touches.length < 2) pinch = undefined
  }

  view.addEventListener('touchstart', start, { passive: false })
  view.addEventListener('touchmove', move, { passive: false })
  view.addEventListener('touchend', end)
  view.addEventListener('touchcancel', end)
}

function readFingers({ touches }: TouchEvent) {
  const [first, second] = [touches[0]!, touches[1]!]
  return {
    x: (first.clientX + second.clientX) / 2,
    y: (first.clientY + second.clientY) / 2,
    distance: Math.hypot(first.clientX - second.clientX, first.clientY - second.clientY),
  }
}
