/**
 * Opens and taps through the pages while the server fails, is silent or answers oddly, and lists what a user would come
 * to see. Words choose pages by their route, a folder gets pictures: `npm run faults -- leave overtime --shots pictures`.
 */
import { Findings } from './faults/findings'
import { openUnderFaults } from './faults/openings'
import { tapThrough } from './faults/tapThrough'
import { startWalk } from './walk/start'
import type { Visit } from './walk/visits'

const { folder, browser, lend, pages } = await startWalk()
const findings = new Findings(folder)

async function tryPage(route: string, visits: Visit[]) {
  const tried = new Set<string>()
  await Promise.all([
    ...visits.map(visit => lend(visit.user, phone => tapThrough(phone, route, visit.address, tried, findings))),
    openUnderFaults(route, visits[0]!, lend, findings),
  ])
}
console.log('Trying them …')
await Promise.all([...pages].map(([route, visits]) => tryPage(route, visits)))

await browser.close()
process.exitCode = findings.print() ? 1 : 0
