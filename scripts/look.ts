/**
 * Takes pictures of pages on a small, a usual and a large phone side by side, and lists what is hard to read or to hit.
 * Words choose pages by their route, a folder takes the pictures: `npm run look -- leave overtime --shots pictures`.
 */
import { join } from 'node:path'
import { photograph, putTogether, type Flaws } from './look/pictures'
import { startWalk } from './walk/start'
import type { Visit } from './walk/visits'

const { folder, browser, lend, pages } = await startWalk('pictures')

/** Of several people who get to a page, whoever sees the most of it. */
async function lookAt(route: string, visits: Visit[]) {
  const views = await Promise.all(visits.map(({ user, address }) => lend(user, async phone => {
    await phone.start()
    const { lines } = await phone.visit(address)
    return { user, lines, ...await photograph(phone.page) }
  })))
  const [best] = views.sort((a, b) => b.lines.length - a.lines.length)
  const path = join(folder!, `${route.replaceAll('/', '.')}.png`)
  await putTogether(browser, best!.shots, path)
  console.log(`\n${path} (${best!.user})\n${describe(best!.flaws)}`)
}

function describe(flaws: Flaws) {
  const lines = [...flaws].map(([kind, texts]) => {
    const named = [...texts].map(([text, widths]) => (widths.includes(390) ? text : `${text} at ${widths.join(', ')}`))
    return `  ${kind}: ${named.slice(0, 6).join(', ')}${named.length > 6 ? ` and ${named.length - 6} more` : ''}`
  })
  return lines.join('\n') || '  nothing found'
}

await Promise.all([...pages].map(([route, visits]) => lookAt(route, visits)))
await browser.close()
