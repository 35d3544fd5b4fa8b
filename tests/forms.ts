import { expect, type Locator } from '@playwright/test'

/** The row of a form with this label, on the page on top. */
export const row = (top: Locator, label: string) => top.locator('.van-field', { hasText: label })

/** Types each text where its hint stands. */
export async function fillIn(top: Locator, texts: Record<string, string>) {
  for (const [hint, text] of Object.entries(texts)) await top.getByPlaceholder(hint, { exact: true }).fill(text)
}

export async function pick(top: Locator, label: string, option: string) {
  await row(top, label).click()
  await top.getByRole('option', { name: option }).click()
  await expect(row(top, label)).toContainText(option)
}
