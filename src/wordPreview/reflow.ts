/** Smaller letters can't be read on a building site. */
const LEAST_LETTERS = 14
/** So many letters fit into the narrowest cell. */
const CELL = '5em'

/**
 * Documents are made for paper, and a whole page on a phone has letters that nobody can read. Here their text runs at the
 * width of the screen; only tables too wide for it are moved sideways, each by itself.
 */
export function reflow(paper: HTMLElement) {
  fitLetters(paper)
  limitIndents(paper)
  for (const table of paper.querySelectorAll('table')) fitTable(table)
  pullInStamps(paper)
}

function fitLetters(paper: HTMLElement) {
  // A title stays on one line.
  const largest = paper.clientWidth / 14
  const fitted = [...paper.querySelectorAll<HTMLElement>('p, span, td')].filter(element => !element.closest('sup, sub')).map(element => {
    const size = parseFloat(getComputedStyle(element).fontSize)
    return { element, size, fits: Math.max(LEAST_LETTERS, Math.min(largest, size)) }
  })
  for (const { element, size, fits } of fitted) if (fits !== size) element.style.fontSize = `${fits}px`
}

/** What stands on the right half of a paper would be left no room. */
function limitIndents(paper: HTMLElement) {
  const most = paper.clientWidth / 5
  for (const paragraph of paper.querySelectorAll('p')) {
    const { marginLeft, textIndent } = getComputedStyle(paragraph)
    // A number may hang out to the left.
    const hanging = Math.max(0, -parseFloat(textIndent))
    if (parseFloat(marginLeft) > most) paragraph.style.marginLeft = `${Math.max(most, hanging)}px`
  }
}

function fitTable(table: HTMLTableElement) {
  const columns = [...table.querySelectorAll<HTMLElement>(':scope > colgroup > col')]
  const whole = columns.reduce((sum, { style }) => sum + parseFloat(style.width), 0)
  for (const { style } of columns) style.width = `${parseFloat(style.width) / whole * 100}%`
  const cells = Math.max(...[...table.rows].map(row => row.cells.length))
  Object.assign(table.style, { width: '100%', minWidth: `calc(${cells} * ${CELL})`, margin: '0', float: 'none' })

  if (table.parentElement!.closest('table')) return
  const frame = Object.assign(document.createElement('div'), { className: 'table' })
  table.replaceWith(frame)
  frame.append(table)
}

/** A stamp lies free over the text, at its place on the paper. */
function pullInStamps(paper: HTMLElement) {
  const { right } = paper.getBoundingClientRect()
  for (const box of paper.querySelectorAll<HTMLElement>('p div[style*="left:"]')) {
    const beyond = (box.firstElementChild?.getBoundingClientRect().right ?? 0) - right
    if (beyond > 0) box.style.left = `calc(${box.style.left} - ${beyond}px)`
  }
}
