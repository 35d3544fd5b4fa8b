import { expect, type Locator, type Page } from '@playwright/test'
import { compose } from './fingers'

export const tap = (top: Locator, name: string) => top.getByRole('button', { name, exact: true }).click()

/** By key, as what has just come up under the finger takes no tap yet. */
export const press = (top: Locator, name: string) => top.getByRole('button', { name, exact: true }).press('Enter')

/** Of the question or sheet that came up last: what lies below it may have such a button, too. */
export const confirmButton = (page: Page) => page.getByRole('dialog').getByRole('button', { name: '确定', exact: true }).last()

/** Closes the word that something is done, by key as well. */
export const closeDone = (page: Page, name = '关闭') => press(page.locator('.van-dialog'), name)

/** The row of a form with this label, on the page on top. */
export const row = (top: Locator, label: string) => top.locator('.van-field', { hasText: label })

/** Types each text where its hint stands, as on a phone: a finger brings the cursor there, and the keyboard goes on with the last word. */
export async function fillIn(top: Locator, texts: Record<string, string>) {
  for (const [hint, text] of Object.entries(texts)) {
    const field = top.getByPlaceholder(hint, { exact: true })
    await field.tap()
    await expect(field).toBeFocused()
    // Those for figures finish each at once.
    const isOfFigures = await field.evaluate((input: HTMLInputElement) => input.type === 'tel' || input.inputMode !== '')
    const last = isOfFigures ? '' : text.slice(-1)
    await field.fill(text.slice(0, text.length - last.length))
    if (last) await compose(top.page(), last)
  }
}

/** Adds photos from the album, by the names of the stand-in's pictures. Of several grids, the row or card says which. */
export async function choosePhotos(top: Locator, names: string[], button = '选择图片') {
  const chooser = top.page().waitForEvent('filechooser')
  await top.getByRole('button', { name: button }).click()
  await (await chooser).setFiles(names.map(name => `server/files/adverts/${name}.jpg`))
}

/** Until they are up: a form that is submitted earlier asks to wait for them. */
export async function sendPhotos(top: Locator, names: string[]) {
  let missing = names.length
  const areUp = top.page().waitForResponse(answer =>
    Boolean(answer.request().headers()['content-type']?.startsWith('multipart/')) && !--missing)
  await choosePhotos(top, names)
  await (await areUp).finished()
}

export async function pick(top: Locator, label: string, option: string) {
  await row(top, label).click()
  await top.getByRole('option', { name: option }).click()
  await expect(row(top, label)).toContainText(option)
}

/** Takes the day that the wheels show first. */
export async function pickDate(top: Locator, label: string) {
  await row(top, label).click()
  await press(top, '确认')
}
