/*
 * Weighs the scripts and styles of the login page, and times how long the login page, a bare page
 * and the signed-in home take until they can be used. The weighing comes first, on a phone of the
 * shared browser; the times come from a separate quiet browser that opens a new phone for each
 * one. Medians over the runs are given as times and set against each other as ratios.
 */
import { gzipSync } from 'node:zlib'
import type { Browser } from '@playwright/test'
import { accounts } from '../../server/accounts'
import { signIn } from '../../tests/signIn'
import { median, milliseconds, openPhone, type Bench, type Figure } from './phone'
import { openQuietBrowser, type QuietPage } from './quietBrowser'

const RUNS = 11

export async function starts({ browser, server, app, pages }: Bench): Promise<Figure[]> {
  const { kilobytes, files } = await transferred(browser, app)
  const quiet = await openQuietBrowser()

  const login: number[] = []
  const bare: number[] = []
  const daily: number[] = []
  // In turns, so that whatever else the computer does meets all alike.
  for (let run = 0; run < RUNS; run++) {
    login.push(await timeToUsable(quiet, 'input[type=tel]', page => page.goto(app)))
    bare.push(await timeToUsable(quiet, 'input[type=tel]', page => page.goto(`${pages}/scripts/bench/pages/bare.html`)))
    daily.push(await timeToUsable(quiet, '.home .cell', page => signIn(page, server, app, accounts.manager)))
  }
  await quiet.close()

  // Medians of 300 and 200 ms give "1.50": the first takes half as long again as the second.
  const ratio = (times: number[], to: number[]) => (median(times) / median(to)).toFixed(2)
  return [
    { name: 'JavaScript and CSS of the login page, gzipped', value: `${kilobytes.toFixed(0)} KB in ${files} files`, aim: '≤ 110 KB' },
    { name: 'the login page, until it can be used', value: milliseconds(median(login)) },
    { name: 'a bare page with the same fields', value: milliseconds(median(bare)) },
    { name: 'ratio', value: ratio(login, bare), aim: '≤ 1.5' },
    { name: 'home with its menu, for somebody logged in', value: milliseconds(median(daily)) },
    { name: 'ratio to the login page', value: ratio(daily, login), aim: '≤ 1.5' },
  ]
}

/** Without the icon font. */
async function transferred(browser: Browser, address: string) {
  const { page, close } = await openPhone(browser, 1)
  const bodies: Promise<string>[] = []
  // Listens before the page is opened, or the first files would be missed. Only addresses that end
  // in .js or .css count.
  page.on('response', response => {
    if (/\.(js|css)$/.test(response.url())) bodies.push(response.text())
  })
  await page.goto(address, { waitUntil: 'networkidle' })
  // The bodies have to be read before the phone is closed. Fonts embedded in a style sheet are cut
  // out before anything is weighed.
  const texts = (await Promise.all(bodies)).map(text => text.replace(/url\(["']?data:font[^)]*\)/g, ''))
  await close()
  // Each file is compressed by itself, as it would travel: three of 20,480 bytes make 60 KB.
  return { kilobytes: texts.reduce((sum, text) => sum + gzipSync(text).length, 0) / 1024, files: texts.length }
}

/** From the first request until a frame has been painted in which something to use stands free. */
async function timeToUsable(
  browser: Awaited<ReturnType<typeof openQuietBrowser>>, selector: string, open: (page: QuietPage) => Promise<unknown>,
) {
  const { page, close } = await browser.openPhone()
  await open(page)
  // `performance.now()` counts from the start of the document's navigation, so no starting time
  // has to be handed over.
  const time = await page.evaluate(selector => new Promise<number>(resolve => {
    const look = () => {
      if (document.querySelector(selector) && !document.querySelector('.veil')) setTimeout(() => resolve(performance.now()))
      else requestAnimationFrame(look)
    }
    look()
  }), selector)
  await close()
  return time
}
