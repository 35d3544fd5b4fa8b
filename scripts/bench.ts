/** Prints figures of speed, measured on the built app in a real browser. It judges nothing. */
import { readdirSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { build } from 'vite'
import { createStandIn } from '../server/app'
import { controls } from './bench/controls'
import { organisation } from './bench/organisation'
import { pageStack } from './bench/pageStack'
import { sheet } from './bench/sheet'
import { starts } from './bench/starts'
import { needChromium } from './chromium'

/**
 * The titles are printed as headings, and the groups run in this order. `organisation` adds 9,900
 * people to the server that the groups share, so whatever ran after it would meet them too.
 */
const groups = {
  'Starting on a phone four times as slow as this computer': starts,
  'Opening a page from home on the same phone': pageStack,
  'A construction form of 2,000 cells on the same phone': sheet,
  'Large trees, lists and photos on this computer': controls,
  'A company of 10,000 people on this computer': organisation,
}

const PAGES = 'scripts/bench/pages'

console.log('Building …')
/**
 * Each HTML page becomes an entry of its own and keeps its path below the output folder, which is
 * why the groups ask for `/scripts/bench/pages/…`.
 */
const input = readdirSync(PAGES).filter(name => name.endsWith('.html')).map(name => `${PAGES}/${name}`)
await build({ logLevel: 'warn', envDir: false, build: { outDir: 'dist-bench', rolldownOptions: { input } } })
await build({ logLevel: 'warn', envDir: false })

/**
 * The groups get this server itself, since some sign in through it or change its state. Of the
 * second one they need only the address.
 */
const server = createStandIn({ dist: 'dist' })
const app = await server.listen()
const pages = await createStandIn({ dist: 'dist-bench' }).listen()
const browser = await chromium.launch({ executablePath: needChromium() })

for (const [title, measure] of Object.entries(groups)) {
  console.log(`\n${title}`)
  // One group ends before the next begins, so they don't take the processor from each other.
  for (const { name, value, aim } of await measure({ browser, server, app: app.address, pages: pages.address })) {
    console.log(`  ${name.padEnd(54)}${value.padStart(18)}${aim ? `   aim ${aim}` : ''}`)
  }
}

await browser.close()
await Promise.all([app.close(), pages.close()])
