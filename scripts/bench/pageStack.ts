/*
 * Measures whether opening a page gets slower or leaves memory behind as pages pile up. One phone
 * serves the whole group, so the order counts: first the times with home alone, then the stack
 * grows to ten, then the times again, and last the memory with those ten still open.
 * `openAndClose` leaves the stack as it found it, which lets it run any number of times.
 */
import type { CDPSession, Page } from '@playwright/test'
import { accounts } from '../../server/accounts'
import { signIn } from '../../tests/signIn'
import { median, milliseconds, openPhone, timeToPaint, type Bench, type Figure } from './phone'

const RUNS = 11
const HOME = '/pages/user/index/index'
const OTHER = '/pages/user/version/version'

export async function pageStack({ browser, server, app }: Bench): Promise<Figure[]> {
  const { page, devtools, close } = await openPhone(browser)
  await signIn(page, server, app, accounts.manager)

  const alone = await openRepeatedly(page)
  // Nine more pages: eight numbered ones, so that each address differs from the one before, and
  // home again on top, whose button the next measurement taps.
  for (let pages = 1; pages < 10; pages++) await openByAddress(page, pages < 9 ? `${OTHER}?number=${pages}` : HOME)
  const onTen = await openRepeatedly(page)

  // Full speed again, because the hundred rounds are about memory and not about time.
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  // Taken after the timed rounds, so what the page loads only once is already in the first figure.
  const before = await heap(devtools)
  for (let round = 0; round < 100; round++) await openAndClose(page)
  const after = await heap(devtools)
  await close()

  return [
    { name: 'from the tap to its first paint, one page open', value: milliseconds(alone), aim: '≤ 100 ms' },
    { name: 'the same with ten pages open', value: milliseconds(onTen), aim: '≤ 100 ms' },
    { name: 'memory kept after opening and closing it 100 times', value: `${(after - before).toFixed(1)} MB`, aim: '≤ 5 MB' },
  ]
}

async function openRepeatedly(page: Page) {
  const times = []
  for (let run = 0; run < RUNS; run++) times.push(await openAndClose(page))
  return median(times)
}

const pagesOpen = (page: Page) => page.locator('.page').count()

async function openByAddress(page: Page, route: string) {
  const before = await pagesOpen(page)
  await page.evaluate(route => { location.hash = route }, route)
  // `nth` counts from zero: with three pages open, `nth(3)` is the fourth, the new one.
  await page.locator('.page').nth(before).waitFor()
}

async function openAndClose(page: Page) {
  const before = await pagesOpen(page)
  // Pages below the top one stay in the document, and home may be among them twice. `last` takes
  // the button of the top one.
  const time = await timeToPaint(page, page.locator('.page').last().getByRole('button', { name: '编辑' }), '.page')
  await page.goBack()
  // The next round counts the pages first, so the closed one has to be gone by then.
  await page.locator('.page').nth(before).waitFor({ state: 'detached' })
  return time
}

async function heap(devtools: CDPSession) {
  // Without this, garbage not yet collected would count as memory kept.
  await devtools.send('HeapProfiler.collectGarbage')
  const { usedSize } = await devtools.send('Runtime.getHeapUsage')
  return usedSize / 1024 / 1024
}
