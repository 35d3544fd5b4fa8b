/*
 * Measures how a big form sheet behaves on a phone: how long it takes to show, and the longest
 * frame while someone types and while someone scrolls. `sheet` puts one form of 20 by 100 cells
 * into the server's state, then signs in on a newly opened phone for each run. Every run opens the
 * form twice and times only the second opening; typing and scrolling follow on that same open
 * page. The medians over the runs become the figures.
 */
import type { Page } from '@playwright/test'
import { accounts } from '../../server/accounts'
import { cell, type Cell } from '../../server/features/sheets/cells'
import { signIn } from '../../tests/signIn'
import { median, milliseconds, openPhone, watchFrames, type Bench, type Figure } from './phone'

/**
 * Without `exact` the label would also match A20 and its like, and waiting for a locator that
 * finds several elements throws.
 */
const first = (page: Page) => page.getByLabel('A2', { exact: true })

const RUNS = 5
const COLUMNS = 20
const ROWS = 100

export async function sheet({ browser, server, app }: Bench): Promise<Figure[]> {
  const { state } = server
  const sheets = [{ name: '实测实量', pinyin: 'shice', columns: COLUMNS, cells: cells() }]
  const form = state.add(state.formDocuments, { name: '实测实量记录', notes: '', sheets })
  const info = { project_id: state.projects[0]!.id, acceptance_document_id: form.id, inspection_part_name: '' }
  const address = `/pages/formTemplates/customForms?info=${encodeURIComponent(JSON.stringify(info))}`

  const [opening, typing, scrolling]: number[][] = [[], [], []]
  for (let run = 0; run < RUNS; run++) {
    const { page, close } = await openPhone(browser)
    await signIn(page, server, app, accounts.manager)
    await page.locator('.home .cell').first().waitFor()
    // Its file is there, as after the first time.
    await page.evaluate(address => { location.hash = address }, address)
    await first(page).waitFor()
    await page.goBack()
    // A2 has to be gone first: the timed search below would otherwise find the old cell at once.
    await first(page).waitFor({ state: 'detached' })

    // The clock starts and stops inside the page, so the way to and from the test runner isn't
    // counted. The timeout set from a frame callback lets that frame be painted before the time is
    // taken.
    opening!.push(await page.evaluate(address => new Promise<number>(resolve => {
      const start = performance.now()
      location.hash = address
      const look = () => {
        if (document.querySelector('[aria-label=A2]')) setTimeout(() => resolve(performance.now() - start))
        else requestAnimationFrame(look)
      }
      look()
    }), address))
    await page.waitForTimeout(1000)

    await first(page).focus()
    const type = async () => {
      await page.keyboard.type('1234', { delay: 150 })
      // Until the draft has been kept.
      await page.waitForTimeout(800)
    }
    typing!.push((await watchFrames(page, type)).longest)
    const scroll = async () => {
      for (let step = 0; step < 40; step++) {
        await page.locator('.frame').evaluate(frame => { frame.scrollTop += 60 })
        await page.waitForTimeout(16)
      }
    }
    scrolling!.push((await watchFrames(page, scroll)).longest)
    await close()
  }
  return [
    { name: 'until it has been painted', value: milliseconds(median(opening!)), aim: '≤ 300 ms' },
    { name: 'the longest frame while one types in a linked cell', value: milliseconds(median(typing!)), aim: '≤ 50 ms' },
    { name: 'while one scrolls', value: milliseconds(median(scrolling!)), aim: '≤ 50 ms' },
  ]
}

/** Every second cell is to be filled in; the first one sets a whole column. */
function cells(): Cell[] {
  const letters = [...'ABCDEFGHIJKLMNOPQRST'].slice(0, COLUMNS)
  return Array.from({ length: ROWS }, (_, index) => index + 1).flatMap(row => letters.map((letter, column) => {
    // Row plus column decides: A1 gives 1 and holds a text, B1 gives 2 and is an input.
    if (letter !== 'A' || row !== 2) return cell(`${letter}${row}`, 1, (row + column) % 2 ? `${row}` : { is_input: 1 })
    // Indexes 0 to 49 give B1, B3 … B99, which are all inputs by the rule above.
    const onchange_field = Array.from({ length: ROWS / 2 }, (_, index) => ({ field: `B${2 * index + 1}`, standard_value: 2, min: 1 }))
    return cell('A2', 1, { is_input: 1, extend: { is_change: 1, bind_event: 'changeCapacity', onchange_field } })
  }))
}
