/** What is hard to read or to hit on a page, each kind with the texts concerned. */
export type Flaws = Record<string, string[]>

/** Runs in the page. */
export function findFlaws(): Flaws {
  // `page.evaluate` sends only the source of this function to the browser. Limits, helpers and
  // types therefore stay inside it; a value from the module's scope would be undefined there.
  const contrast = 4.5
  const textSize = 13
  const targetSize = 40
  const flaws: Flaws = {}

  function note(kind: string, text: string, figure = '') {
    // Digits become # so that texts differing only in numbers count once: “Order 12” and “Order
    // 345” both give “Order #”. The figure of the first one stays.
    const short = text.trim().replace(/\s+/g, ' ').replace(/\d+/g, '#').slice(0, 12)
    const known = (flaws[kind] ??= [])
    if (!known.some(other => other.startsWith(`“${short}”`))) known.push(`“${short}”${figure && ` ${figure}`}`)
  }

  function ancestors(start: Element) {
    const list = []
    for (let element: Element | null = start; element; element = element.parentElement) list.push(element)
    return list
  }

  type Colour = [red: number, green: number, blue: number, alpha: number]
  const colourOf = (text: string) => {
    // An opaque colour comes as rgb() with three numbers, so a missing alpha means 1.
    const [red = 0, green = 0, blue = 0, alpha = 1] = (text.match(/[\d.]+/g) ?? []).map(Number)
    return [red, green, blue, alpha] as Colour
  }
  // The result is always opaque, which holds only if `below` is opaque too. Black at alpha 0.5
  // over white gives 127.5 for each part.
  const mix = (top: Colour, below: Colour) => top.map((part, place) =>
    (place === 3 ? 1 : part * top[3] + below[place]! * (1 - top[3]))) as Colour
  // Relative luminance as the web's contrast rules define it, from 0 for black to 1 for white.
  // Alpha is ignored, so colours must be mixed first.
  const brightness = (colour: Colour) => {
    const [red, green, blue] = colour.map(part => (part <= 10 ? part / 3295 : ((part / 255 + 0.055) / 1.055) ** 2.4))
    return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!
  }

  /** What is painted behind a point of an element; nothing where that is a picture. */
  function ground(element: Element, x: number, y: number) {
    const stack = document.elementsFromPoint(x, y)
    // Elements that take no taps are missing there.
    const missing = ancestors(element).filter(one => !stack.includes(one))
    // From the element downwards: what lies above it in the stack is dropped. If the element
    // itself is missing from the stack, `indexOf` gives -1 and the whole stack counts as behind
    // it.
    const behind = [...missing, ...stack.slice(Math.max(0, stack.indexOf(element)))]
    const layers: Colour[] = []
    for (const one of behind) {
      const { backgroundImage, backgroundColor } = getComputedStyle(one)
      if (backgroundImage !== 'none' || /^(img|canvas|video|svg|iframe)$/i.test(one.tagName)) return
      layers.push(colourOf(backgroundColor))
      if (layers.at(-1)![3] === 1) break
    }
    // Starts from white, the usual canvas, and lays the lowest layer on first, so that each mix
    // has an opaque ground.
    return layers.reduceRight((below, layer) => mix(layer, below), [255, 255, 255, 1] as Colour)
  }

  function noteLook(element: Element, text: string, { color, fontSize }: CSSStyleDeclaration, x: number, y: number) {
    if (parseFloat(fontSize) < textSize) note(`texts under ${textSize} px`, text, `${parseFloat(fontSize).toFixed(1)}`)
    const below = ground(element, x, y)
    // The title bar has the company's colour.
    if (!below || element.closest('header.bar')) return
    const ink = colourOf(color)
    // Opacity multiplies through the ancestors: 0.5 within 0.8 leaves 0.4 of the ink.
    ink[3] *= ancestors(element).reduce((product, one) => product * Number(getComputedStyle(one).opacity), 1)
    const [light, dark] = [brightness(mix(ink, below)), brightness(below)].sort((a, b) => b - a) as [number, number]
    // The brighter one must be on top, whichever of text and ground it is. Black on white gives
    // 1.05 / 0.05 = 21, equal colours give 1.
    const ratio = (light + 0.05) / (dark + 0.05)
    if (ratio < contrast) note(`texts under ${contrast}:1`, text, `${ratio.toFixed(1)}`)
  }

  /** What hides the end of a text; what can be scrolled hides nothing. */
  function isCutOff(element: Element, lines: DOMRect[]) {
    // Once an ancestor scrolls in a direction, neither it nor anything further out is blamed for
    // cutting in that direction. The flags must therefore be set before the checks on the same
    // box.
    let [watchesWidth, watchesHeight] = [true, true]
    for (const one of ancestors(element)) {
      const { overflowX, overflowY, position } = getComputedStyle(one)
      const box = one.getBoundingClientRect()
      if (/auto|scroll/.test(overflowX)) watchesWidth = false
      if (/auto|scroll/.test(overflowY)) watchesHeight = false
      const isTooWide = lines.some(({ left, right }) => left < box.left - 2 || right > box.right + 2)
      // A line counts as hidden only when its middle lies below the box, so a slightly clipped
      // edge passes.
      const isTooHigh = lines.some(({ top, bottom }) => (top + bottom) / 2 > box.bottom)
      if (watchesWidth && overflowX !== 'visible' && isTooWide) return true
      if (watchesHeight && overflowY !== 'visible' && isTooHigh) return true
      // The overflow of boxes further out doesn't normally clip a fixed one, so the search ends
      // here.
      if (position === 'fixed') return false
    }
    return watchesWidth && lines.some(({ right }) => right > innerWidth + 2)
  }

  // Either may contain the other, since the point can hit a child or a parent of the element.
  // Outside the window nothing is found, and the answer is no.
  const isOnTop = (element: Element, x: number, y: number) => {
    const top = document.elementFromPoint(x, y)
    return top !== null && (top.contains(element) || element.contains(top))
  }

  const seen: { element: Element; text: string; lines: DOMRect[] }[] = []
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
  while (walker.nextNode()) {
    const text = walker.currentNode.textContent!
    const element = walker.currentNode.parentElement!
    if (!text.trim() || !element.checkVisibility({ visibilityProperty: true, opacityProperty: true })) continue
    const range = document.createRange()
    range.selectNodeContents(walker.currentNode)
    const style = getComputedStyle(element)
    // The letters alone: the room above and below them may well overlap.
    const lines = [...range.getClientRects()].filter(({ width }) => width > 1).map(({ x, y, width, height }) => {
      const size = Math.min(height, parseFloat(style.fontSize))
      return new DOMRect(x, y + (height - size) / 2, width, size)
    })
    const [first] = lines
    if (!first) continue
    // Probes just inside the start of the first line; a text covered there is skipped altogether.
    const [x, y] = [first.left + Math.min(4, first.width / 2), first.top + first.height / 2]
    if (!isOnTop(element, x, y)) continue
    noteLook(element, text, style, x, y)
    // What moves shows itself whole in time.
    if (ancestors(element).some(one => one.getAnimations().length)) continue
    // Texts that are cut off stay out of the overlap test: their boxes also cover the part nobody
    // sees.
    if (isCutOff(element, lines)) note('cut off', text)
    else seen.push({ element, text, lines })
  }

  for (const [index, one] of seen.entries()) {
    // Starting after `index` compares each pair once and no text with itself.
    for (const other of seen.slice(index + 1)) {
      const overlap = one.lines.some(a => other.lines.some(b =>
        Math.min(a.right, b.right) - Math.max(a.left, b.left) > 3 && Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top) > 3))
      if (overlap) note('overlapping', `${one.text.trim().slice(0, 5)}/${other.text.trim()}`)
    }
  }

  for (const field of document.querySelectorAll<HTMLInputElement>('input, textarea')) {
    const { x, y, width, height } = field.getBoundingClientRect()
    // A placeholder shows only while the field is empty. It is no text node, so the walk above
    // hasn't met it.
    if (!field.placeholder || field.value || !width || !isOnTop(field, x + 4, y + height / 2)) continue
    const style = getComputedStyle(field, '::placeholder')
    noteLook(field, field.placeholder, style, x + 4, y + height / 2)
    // No range can measure a placeholder, so a canvas measures it in the same font. A textarea
    // wraps its text and is left out.
    const pen = document.createElement('canvas').getContext('2d')!
    pen.font = `${style.fontSize} ${style.fontFamily}`
    if (field.tagName === 'INPUT' && pen.measureText(field.placeholder).width > width + 1) note('cut off', field.placeholder)
  }

  const targets = '[data-taps]:not(input, textarea, label, .van-field__left-icon), button, a[href]'
  for (const target of document.querySelectorAll<HTMLElement>(targets)) {
    const { x, y, width, height } = target.getBoundingClientRect()
    const [middle, centre] = [x + width / 2, y + height / 2]
    // A hit on a child counts for the target around it, but a target nested within another keeps
    // its own points.
    const takes = (x: number, y: number) => document.elementFromPoint(x, y)?.closest(targets) === target
    if (!width || !takes(middle, centre)) continue
    /** What the finger can hit may be larger than what it sees. */
    const reach = (stepX: number, stepY: number) => {
      // Goes from the centre one pixel at a time until another element takes the tap, or 40 steps
      // are done. A bar 200 px wide and 24 px high thus counts as 80 across and is noted for its
      // height.
      let steps = 0
      while (steps < targetSize && takes(middle + stepX * steps, centre + stepY * steps)) steps++
      return steps
    }
    const size = [reach(1, 0) + reach(-1, 0), reach(0, 1) + reach(0, -1)].map(size => Math.min(size, 99))
    if (Math.min(...size) >= targetSize) continue
    // A target without text, such as an icon, is named by its label or else by its class.
    note(`targets under ${targetSize} px`, target.innerText || target.ariaLabel || target.className, size.join('×'))
  }
  return flaws
}
