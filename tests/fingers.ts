import type { Locator, Page } from '@playwright/test'

type Point = [x: number, y: number]

/** Drags fingers over the screen, all at the same time: each from one point to another. */
export async function drag(page: Page, ...fingers: { from: Point; to: Point }[]) {
  const devtools = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove', progress: number) => devtools.send('Input.dispatchTouchEvent', {
    type,
    touchPoints: fingers.map(({ from, to }, id) => ({
      id,
      x: from[0] + (to[0] - from[0]) * progress,
      y: from[1] + (to[1] - from[1]) * progress,
    })),
  })
  await touch('touchStart', 0)
  for (let step = 1; step <= 5; step++) await touch('touchMove', step / 5)
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await devtools.detach()
}

/** Taps several times in the same place, so many ms apart by the events' own clock, however slow the computer is. */
export async function tapAgain(page: Page, thing: Locator, { times = 2, every = 120, by = 'finger' } = {}) {
  await thing.hover()
  const box = (await thing.boundingBox())!
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
  const devtools = await page.context().newCDPSession(page)
  const start = Date.now()
  for (let count = 1; count <= times; count++) {
    const timestamp = (start + count * every) / 1000
    if (by === 'mouse') {
      const press = { x, y, button: 'left', clickCount: count, timestamp } as const
      await devtools.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...press })
      await devtools.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...press })
    } else {
      await devtools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }], timestamp })
      await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp })
    }
    await page.waitForTimeout(every)
  }
  await devtools.detach()
}

/** Writes a word that the phone's keyboard goes on with: a Chinese one until a character is chosen, others until the next blank. */
export async function compose(page: Page, word: string) {
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Input.imeSetComposition', { text: word, selectionStart: word.length, selectionEnd: word.length })
  // Detached, it would bring a phone that is offline back into its network.
}
