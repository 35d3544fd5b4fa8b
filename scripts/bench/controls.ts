/*
 * Measures single controls on the small pages of `scripts/bench/pages`, each with far more data
 * than a screen holds. `measure` opens a fresh page for a run and hands it to a function that
 * returns one number, either a time to paint or a figure from `watchFrames`. Steps that only
 * prepare the page come before the watching, so they stay out of the result. The measurements wait
 * for one another, and their medians become the figures at the end.
 */
import { writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Browser, Page } from '@playwright/test'
import { median, milliseconds, openPhone, timeToPaint, watchFrames, type Bench, type Figure } from './phone'

/**
 * Odd, so that the median is a real run: of seven sorted results it is the one at index 3, with
 * three before it and three after.
 */
const RUNS = 7

export async function controls({ browser, pages }: Bench): Promise<Figure[]> {
  /** The middle one of several runs, each on a fresh page; `slowDown` as in `openPhone`. */
  async function measure(control: string, run: (page: Page) => Promise<number>, slowDown = 1) {
    const results = []
    for (let count = 0; count < RUNS; count++) {
      // A new browser context for each run, so nothing cached or stored by the last one speeds up
      // the next.
      const { page, close } = await openPhone(browser, slowDown)
      await page.goto(`${pages}/scripts/bench/pages/controls.html#/controls/${control}`)
      results.push(await run(page))
      await close()
    }
    return median(results)
  }
  // Returns a function, so that it can serve as a whole measurement or as the first step of a
  // longer one, which then ignores its time.
  const show = (row: string) => (page: Page) => timeToPaint(page, page.getByRole('button', { name: '显示' }), row)
  const showTree = show('[role=treeitem]')
  const showOptions = show('[role=option]')

  const treeShown = await measure('Tree', showTree)
  const treeTicked = await measure('Tree', async page => {
    await showTree(page)
    // Ends when more rows are ticked than before the tap, so the tree has to be on the page
    // already.
    return timeToPaint(page, page.getByRole('treeitem', { name: '公司' }), '[aria-checked=true]')
  })
  const treeScrolled = await measure('Tree', async page => {
    await showTree(page)
    // Gaps between frames divided by the time they span: 100 gaps in 2,000 ms make 50 frames a
    // second.
    const { perSecond } = await watchFrames(page, () => scroll(page))
    return perSecond
  }, 4)

  const optionsShown = await measure('Options', showOptions)
  const optionsSearched = await measure('Options', async page => {
    await showOptions(page)
    await page.getByPlaceholder('请输入关键词').click()
    // The delay gives the page time to paint between the keys. Without it several letters could
    // fall into one frame.
    const { longest } = await watchFrames(page, () => page.keyboard.type('4998', { delay: 150 }))
    return longest
  })

  const listShownAgain = await measure('Rows', async page => {
    await page.getByText('申请0').click()
    await page.getByRole('button', { name: '显示' }).waitFor()
    // Watching begins only after the other page has been opened, so the figure holds the way back
    // alone.
    const { longest } = await watchFrames(page, async () => {
      await page.goBack()
      // A fixed second, so that work which follows the return late still counts.
      await page.waitForTimeout(1000)
    })
    return longest
  }, 4)
  const cardsShown = await measure('Cards', show('.card'), 4)
  const tableShown = await measure('Table', show('tbody tr'), 4)
  const tableScrolled = await measure('Table', async page => {
    await show('tbody tr')(page)
    const { perSecond } = await watchFrames(page, () => scroll(page))
    return perSecond
  }, 4)

  // Made once and before the runs, so that drawing it costs none of them time and they all stamp
  // the same picture.
  const photo = await largePhoto(browser)
  const photoStamped = await measure('Photos', async page => {
    // Waiting has to begin before the click, or the event could pass unheard. It isn't awaited
    // here, because the click that causes it comes only on the next line.
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: '选择图片' }).click()
    const { longest } = await watchFrames(page, async () => {
      await (await chooser).setFiles(photo)
      await page.getByRole('button', { name: '查看第1项' }).waitFor()
    })
    return longest
  })

  return [
    { name: 'a tree of 10,000 nodes, from the tap to its first rows', value: milliseconds(treeShown), aim: '≤ 100 ms' },
    { name: 'a tick that marks all of them', value: milliseconds(treeTicked), aim: '≤ 50 ms' },
    { name: 'scrolling through it, on the phone', value: `${treeScrolled.toFixed(0)} frames/s`, aim: '60' },
    { name: 'a list of 5,000 options, from the tap to its first rows', value: milliseconds(optionsShown), aim: '≤ 100 ms' },
    { name: 'the longest frame while its search is typed', value: milliseconds(optionsSearched), aim: '≤ 50 ms' },
    { name: 'coming back to a list of 300 rows, its longest frame', value: milliseconds(listShownAgain), aim: '≤ 400 ms' },
    { name: 'a list of 1,000 cards, to its first ones, on the phone', value: milliseconds(cardsShown), aim: '≤ 400 ms' },
    { name: 'a table of 5,000 rows, to its first ones, on the phone', value: milliseconds(tableShown), aim: '≤ 400 ms' },
    { name: 'scrolling through it, on the phone', value: `${tableScrolled.toFixed(0)} frames/s`, aim: '60' },
    { name: 'the longest frame while a 12 MP photo is stamped', value: milliseconds(photoStamped), aim: '≤ 50 ms' },
  ]
}

async function scroll(page: Page) {
  const devtools = await page.context().newCDPSession(page)
  // A negative distance scrolls down: 4,000 pixels at 2,000 a second keep the page moving for
  // about two seconds.
  await devtools.send('Input.synthesizeScrollGesture', { x: 200, y: 600, yDistance: -4000, speed: 2000 })
}

/** As a file: its bytes would pass through the page and hold it up themselves. */
async function largePhoto(browser: Browser) {
  const page = await browser.newPage()
  const address = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 4000, height: 3000 })
    const pen = canvas.getContext('2d')!
    // 60,000 squares of 40 by 40 pixels cover the 12 million pixels about eight times over. An
    // empty canvas would shrink to a tiny JPEG and be no match for a photo.
    for (let spot = 0; spot < 60000; spot++) {
      pen.fillStyle = `hsl(${spot % 360}, 50%, ${spot % 97}%)`
      pen.fillRect(Math.random() * 4000, Math.random() * 3000, 40, 40)
    }
    return canvas.toDataURL('image/jpeg', 0.9)
  })
  await page.close()
  const path = join(tmpdir(), 'tandrel-bench-photo.jpg')
  // What follows the comma of a data URL is the picture itself in base64.
  writeFileSync(path, address.split(',')[1]!, 'base64')
  return path
}
