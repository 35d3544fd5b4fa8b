import type { Page } from '@playwright/test'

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
