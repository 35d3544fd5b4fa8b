import type { Locator, Page } from '@playwright/test'

/** Sets the phone's letters half as large again, as far as they grow. */
export const enlargeLetters = (page: Page) => page.addStyleTag({ content: 'html { text-size-adjust: 150% !important }' })

/** How many lines the text of something takes. */
export const countLines = (thing: Locator) => thing.evaluate(element => {
  const text = document.createRange()
  text.selectNodeContents(element)
  return new Set([...text.getClientRects()].map(({ bottom }) => Math.round(bottom))).size
})
