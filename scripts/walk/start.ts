import { mkdirSync } from 'node:fs'
import { parseArgs } from 'node:util'
import { chromium } from '@playwright/test'
import { needChromium } from '../chromium'
import { buildApp } from './app'
import { phoneLending } from './lending'
import { findVisits } from './visits'

/** Finds the way to the pages whose route holds a word of the command line; `--shots` names a folder for pictures. */
export async function startWalk(usualFolder?: string) {
  const { values: { shots: folder }, positionals: words } = parseArgs({
    allowPositionals: true, options: { shots: { type: 'string', default: usualFolder } },
  })
  if (folder) mkdirSync(folder, { recursive: true })

  console.log('Building …')
  const app = await buildApp()
  const browser = await chromium.launch({ executablePath: needChromium(), args: ['--disable-gpu'] })
  const lend = await phoneLending(browser, app)

  const wanted = [...app.links.keys()].filter(route => !words.length || words.some(word => route.includes(word)))
  console.log(`Finding the way to ${wanted.length} pages …`)
  return { folder, browser, lend, pages: await findVisits(wanted, app.links, lend) }
}
