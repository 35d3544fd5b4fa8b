const MAX_ZOOM = 4

interface Size {
  width: number
  height: number
}

export function readMargin(text: string | null) {
  const margin = Number(text || NaN)
  return margin >= 0 ? margin : 16
}

/** Where the pages lie on the screen: in the middle, and at zoom 1 as wide as it allows, but never above their own size. */
export function placePages(pages: Size, screenWidth: number, margin: number, zoom: number) {
  const scale = Math.min(1, (screenWidth - 2 * margin) / pages.width) * zoom
  const width = pages.width * scale
  return {
    scale,
    left: Math.max(margin, (screenWidth - width) / 2),
    width: Math.ceil(Math.max(screenWidth, width + 2 * margin)),
    height: pages.height * scale + margin,
  }
}

/** Keeps the pages fitted to the screen's width, and lets two fingers enlarge them. */
export function showToFit(view: HTMLElement, paper: HTMLElement, margin: number) {
  const pages = paper.querySelector<HTMLElement>('.office-docx-wrapper')!
  let zoom = 1
  let { scale, left } = place()
  /** What the fingers hold: the spot between them, in the document's own measure, and how it all began. */
  let pinch: { x: number; y: number; distance: number; zoom: number } | undefined

  function place() {
    const size = { width: pages.offsetWidth, height: pages.offsetHeight }
    const placed = placePages(size, view.clientWidth, margin, zoom)
    pages.style.transform = `translateX(${placed.left}px) scale(${placed.scale})`
    paper.style.width = `${placed.width}px`
    paper.style.height = `${placed.height}px`
    return placed
  }

  const fit = () => { ({ scale, left } = place()) }
  const watch = new ResizeObserver(fit)
  watch.observe(pages)
  watch.observe(view)

  function start(event: TouchEvent) {
    if (event.touches.length !== 2) return
    event.preventDefault()
    const { x, y, distance } = readFingers(event)
    pinch = { x: (view.scrollLeft + x - left) / scale, y: (view.scrollTop + y) / scale, distance, zoom }
  }

  function move(event: TouchEvent) {
    if (!pinch || event.touches.length !== 2) return
    event.preventDefault()
    const { x, y, distance } = readFingers(event)
    zoom = Math.min(MAX_ZOOM, Math.max(1, (pinch.zoom * distance) / pinch.distance))
    fit()
    view.scrollTo(pinch.x * scale + left - x, pinch.y * scale - y)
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
