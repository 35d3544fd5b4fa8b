import type { Browser, Page } from '@playwright/test'
import { findFlaws } from './flaws'

const WIDTHS = [320, 390, 430]
const USUAL_WIDTH = 390
const HEIGHT = 844
/** A picture of more can't be read at one look. */
const HIGHEST = 1700
/** Sizes grow with the screen, and colours stay: these are worth a word at each width. */
const CHANGING = ['cut off', 'overlapping']

/** What is wrong with a page: for each kind the texts concerned, each with the widths where it is so. */
export type Flaws = Map<string, Map<string, number[]>>

/** Shows a page at each width, as high as its content. */
export async function photograph(page: Page) {
  const shots: string[] = []
  const flaws: Flaws = new Map()
  for (const width of WIDTHS) {
    await resize(page, width, HEIGHT)
    await resize(page, width, Math.min(HEIGHT + await page.evaluate(measureRest), HIGHEST))
    shots.push((await page.screenshot()).toString('base64'))
    for (const [kind, texts] of Object.entries(await page.evaluate(findFlaws))) {
      if (width !== USUAL_WIDTH && !CHANGING.includes(kind)) continue
      const known = flaws.get(kind) ?? new Map<string, number[]>()
      for (const text of texts) known.set(text, [...known.get(text) ?? [], width])
      flaws.set(kind, known)
    }
  }
  await resize(page, USUAL_WIDTH, HEIGHT)
  return { shots, flaws }
}

async function resize(page: Page, width: number, height: number) {
  await page.setViewportSize({ width, height })
  await page.evaluate(() => new Promise(resolve => setTimeout(resolve, 250)))
}

/** Runs in the page: how much of it can only be reached by scrolling. */
const measureRest = () => Math.max(0, ...[...document.querySelectorAll('.page:not([inert]) :not(textarea)')]
  .filter(element => /auto|scroll/.test(getComputedStyle(element).overflowY))
  .map(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight))

/** Writes several pictures side by side into one file. */
export async function putTogether(browser: Browser, shots: string[], path: string) {
  const page = await browser.newPage({ viewport: { width: 1180, height: HEIGHT } })
  const images = shots.map(shot => `<img src="data:image/png;base64,${shot}">`).join('')
  await page.setContent(`<body style="display: flex; align-items: start; gap: 20px; margin: 0; background: #333">${images}`)
  await page.screenshot({ path, fullPage: true })
  await page.close()
}
