import type { Browser, Locator, Page } from '@playwright/test'
import type { Server } from '../../tests/signIn'

export interface Figure {
  name: string
  value: string
  aim?: string
}

/** What every group of measurements gets to work with. */
export interface Bench {
  browser: Browser
  /** Where the built app is served, and the stand-in server that does it. */
  app: string
  server: Server
  /** Where the pages of `scripts/bench/pages` are served, built by the same tools. */
  pages: string
}

/** The processor of a cheap phone takes so many times as long as this computer's. */
export const SLOW_DOWN = 4

export async function openPhone(browser: Browser, slowDown = SLOW_DOWN) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true, locale: 'zh-CN' })
  const page = await context.newPage()
  // The compiler wraps named functions in this helper, also those that run inside the page.
  await page.addInitScript('globalThis.__name = value => value')
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowDown })
  return { page, devtools, close: () => context.close() }
}

/** The milliseconds from a tap until something more that fits the selector has been painted. */
export async function timeToPaint(page: Page, button: Locator, selector: string) {
  const painted = page.evaluate(selector => new Promise<number>(resolve => {
    const before = document.querySelectorAll(selector).length
    addEventListener('click', ({ timeStamp }) => {
      const look = () => {
        if (document.querySelectorAll(selector).length > before) setTimeout(() => resolve(performance.now() - timeStamp))
        else requestAnimationFrame(look)
      }
      look()
    }, { once: true, capture: true })
  }), selector)
  await button.click()
  return painted
}

/** How evenly a page goes on painting while something happens. */
export async function watchFrames(page: Page, act: () => Promise<unknown>) {
  const frames = await page.evaluateHandle(() => {
    const times: number[] = []
    const note = (time: number) => {
      times.push(time)
      requestAnimationFrame(note)
    }
    requestAnimationFrame(note)
    return times
  })
  await act()
  const times = await frames.jsonValue()
  const gaps = times.slice(1).map((time, index) => time - times[index]!)
  return { longest: Math.max(...gaps), perSecond: gaps.length / (times.at(-1)! - times[0]!) * 1000 }
}

export function median(values: number[]) {
  return values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!
}

export const milliseconds = (value: number) => `${value.toFixed(0)} ms`
