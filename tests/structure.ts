import type { Locator, Page } from '@playwright/test'

/** Opens the entries of a node of the organisation, on the page on top, and chooses one. */
export async function choose(page: Page, top: Locator, name: string, entry: string) {
  await top.getByRole('button', { name: `${name}的更多操作` }).click()
  await page.getByRole('dialog').getByRole('button', { name: entry, exact: true }).click()
}
