import { median, milliseconds, openPhone, timeToPaint, type Bench, type Figure } from './phone'

const RUNS = 7

export async function controls({ browser, pages }: Bench): Promise<Figure[]> {
  async function timeToShow(control: string, row: string) {
    const times = []
    for (let run = 0; run < RUNS; run++) {
      const { page, close } = await openPhone(browser)
      await page.goto(`${pages}/scripts/bench/pages/controls.html#/controls/${control}`)
      times.push(await timeToPaint(page, page.getByRole('button', { name: '显示' }), row))
      await close()
    }
    return milliseconds(median(times))
  }
  return [
    { name: 'a tree of 10,000 nodes, all unfolded', value: await timeToShow('Tree', '[role=treeitem]') },
    { name: 'a list of 5,000 options', value: await timeToShow('Options', '[role=option]') },
  ]
}
