/*
 * Compares the app's first page with a bare one, and weighs the scripts and styles it loads. Each
 * visit opens a new phone with an empty cache, as for somebody who comes for the first time. The
 * weighing is over before the timed visits begin. The ratio says more than the times, since a
 * slower computer holds up both pages.
 */
import { gzipSync } from 'node:zlib'
import type { Browser } from '@playwright/test'
import { median, milliseconds, openPhone, type Bench, type Figure } from './phone'

const RUNS = 11

export async function loginPage({ browser, app, pages }: Bench): Promise<Figure[]> {
  const { kilobytes, files } = await transferred(browser, app)

  const own: number[] = []
  const bare: number[] = []
  // In turns, so that whatever else the computer does meets both alike.
  for (let run = 0; run < RUNS; run++) {
    own.push(await timeToUsable(browser, app))
    bare.push(await timeToUsable(browser, `${pages}/scripts/bench/pages/bare.html`))
  }
  return [
    { name: 'JavaScript and CSS, gzipped, without the icon font', value: `${kilobytes.toFixed(0)} KB in ${files} files`, aim: '≤ 130 KB' },
    { name: 'until it can be used', value: milliseconds(median(own)) },
    { name: 'the same for a bare page with the same fields', value: milliseconds(median(bare)) },
    { name: 'ratio', value: (median(own) / median(bare)).toFixed(2), aim: '≤ 1.5' },
  ]
}

async function transferred(browser: Browser, address: string) {
  // At full speed, since sizes don't depend on the processor.
  const { page, close } = await openPhone(browser, 1)
  const bodies: Promise<string>[] = []
  // Has to listen before the page is opened, or the first files would be missing from the sum.
  page.on('response', response => {
    if (/\.(js|css)$/.test(response.url())) bodies.push(response.text())
  })
  await page.goto(address, { waitUntil: 'networkidle' })
  // The bodies are read before the phone closes, as they can't be fetched from a closed context.
  const texts = (await Promise.all(bodies)).map(text => text.replace(/url\(["']?data:font[^)]*\)/g, ''))
  await close()
  // Each file is compressed by itself, the way it would travel.
  return { kilobytes: texts.reduce((sum, text) => sum + gzipSync(text).length, 0) / 1024, files: texts.length }
}

/** From the first request until a frame with an editable field has been painted. */
async function timeToUsable(browser: Browser, address: string) {
  const { page, close } = await openPhone(browser)
  await page.goto(address)
  const time = await page.evaluate(() => new Promise<number>(resolve => {
    const look = () => {
      // A frame's callback runs before that frame is painted, and the timeout lets the painting go
      // first. `performance.now()` counts from the start of the navigation, so no starting time is
      // needed.
      if (document.querySelector('input[type=tel]')) setTimeout(() => resolve(performance.now()))
      else requestAnimationFrame(look)
    }
    look()
  }))
  await close()
  return time
}
