/**
 * Opens and taps through the pages while the server fails, is silent or answers oddly, and lists what a user would come
 * to see. Words choose pages by their route, a folder gets pictures: `npm run faults -- leave overtime --shots pictures`.
 */
import { parseArgs } from 'node:util'
import { chromium } from '@playwright/test'
import { needChromium } from './chromium'
import { buildApp } from './faults/app'
import { Findings } from './faults/findings'
import { phoneLending } from './faults/lending'
import { openings, openUnderFaults } from './faults/openings'
import { tapThrough } from './faults/tapThrough'
import { findVisits, type Visit } from './faults/visits'

const { values: { shots }, positionals: words } = parseArgs({ allowPositionals: true, options: { shots: { type: 'string' } } })

console.log('Building …')
const app = await buildApp()
const browser = await chromium.launch({ executablePath: needChromium(), args: ['--disable-gpu'] })
const lend = await phoneLending(browser, app)
const findings = new Findings(shots)

const wanted = [...app.links.keys()].filter(route => !words.length || words.some(word => route.includes(word)))
console.log(`Finding the way to ${wanted.length} pages …`)
const pages = await findVisits(wanted, app.links, lend)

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
process.exitCode = findings.print([...openings, 'taps']) ? 1 : 0
