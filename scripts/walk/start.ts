import { mkdirSync } from 'node:fs'
import { parseArgs } from 'node:util'
import { chromium } from '@playwright/test'
import { accounts } from '../../server/accounts'
import { needChromium } from '../chromium'
import { buildApp } from './app'
import { phoneLending } from './lending'
import type { User } from './phone'
import { findVisits, type Visit } from './visits'

/**
 * Finds the way to the pages whose route holds a word of the command line. Where no tap leads to a page yet, a word names
 * who opens which address: `worker@pages/user/leave/leaveDetail?id=1`. `--shots` names a folder for pictures.
 */
export async function startWalk(usualFolder?: string) {
  const { values: { shots: folder }, positionals } = parseArgs({
    allowPositionals: true, options: { shots: { type: 'string', default: usualFolder } },
  })
  if (folder) mkdirSync(folder, { recursive: true })
  const given = positionals.filter(word => word.includes('@')).map(readVisit)
  const words = positionals.filter(word => !word.includes('@'))

  console.log('Building …')
  const app = await buildApp()
  const browser = await chromium.launch({ executablePath: needChromium(), args: ['--disable-gpu'] })
  const lend = await phoneLending(browser, app)

  const wanted = [...app.links.keys()].filter(route => (positionals.length ? words.some(word => route.includes(word)) : true))
  if (wanted.length) console.log(`Finding the way to ${wanted.length} pages …`)
  const pages = new Map([...await findVisits(wanted, app, lend), ...given])

  const lost = wanted.filter(route => !pages.has(route))
  if (lost.length) console.log(`No way found to these; name one like worker@${lost[0]}?id=1\n  ${lost.join('\n  ')}`)
  return { folder, browser, lend, pages }
}

function readVisit(word: string): [route: string, visits: Visit[]] {
  const [user = '', address = ''] = word.split(/@\/?/)
  if (user !== 'nobody' && !(user in accounts)) throw new Error(`No such account: ${user}. There are ${Object.keys(accounts).join(', ')}.`)
  return [address.split('?')[0]!, [{ user: user as User, address }]]
}
