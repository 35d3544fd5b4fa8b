import { expect, test as base, type Locator, type Page } from '@playwright/test'
import type { PhoneAnswers } from '../src/kit/testAnswers'
import { accounts } from '../server/accounts'
import { createStandIn } from '../server/app'
import { toGps } from '../server/map'
import { APP_FAULTS } from './appFaults'
import { lackOfOldPhones } from './oldPhone'
import { signIn, type Account, type Server } from './signIn'

export { accounts, expect }

/** The app goes to the background and comes back. */
export const throughBackground = (page: Page) => page.evaluate(() => {
  for (const state of ['hidden', 'visible']) {
    Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }
})

/** It comes back a day later. */
export async function throughNight(page: Page) {
  await page.evaluate(() => {
    const Yesterday = Date
    window.Date = class extends Yesterday {
      constructor(...parts: unknown[]) {
        super(...(parts.length ? parts : [Yesterday.now() + 86400000]) as [number])
      }

      static now() {
        return Yesterday.now() + 86400000
      }
    } as DateConstructor
  })
  await throughBackground(page)
}

/** Journeys play on a working morning amid a month, whenever they are run: yesterday is in the same table, today has hours left. */
const behind = Date.now() - Date.parse('2026-12-16T10:00:00+08:00')
const now = () => new Date(Date.now() - behind)

function setClockBack(by: number) {
  const RealDate = Date
  window.Date = class extends RealDate {
    constructor(...parts: unknown[]) {
      super(...(parts.length ? parts : [RealDate.now() - by]) as [number])
    }

    static now() {
      return RealDate.now() - by
    }
  } as DateConstructor
}

interface ForEachJourney {
  /** The company's server, fresh for each journey: read what it holds, steer it, act as somebody else. */
  server: Server
  /** What the phone answers from the start; later answers go into `window.testAnswers`. */
  phone: Partial<PhoneAnswers>
  /** Opens the app on the phone of somebody who has logged in before: at home, or at the page of a route. */
  signIn: (account: Account, route?: string) => Promise<void>
  /** The app's page on top; those below it stay alive. */
  top: Locator
  /** Faults in the app's own code, which fail the journey; one that provokes some takes them out. */
  faults: string[]
}

interface ForEachWorker {
  standIn: { server: Server; address: string }
}

export const test = base.extend<ForEachJourney, ForEachWorker>({
  standIn: [async ({}, use) => {
    const server = createStandIn({ dist: 'dist-test', now })
    const { address, close } = await server.listen()
    await use({ server, address })
    await close()
  }, { scope: 'worker' }],

  server: [async ({ standIn: { server } }, use) => {
    server.reset()
    await use(server)
  }, { auto: true }],

  baseURL: ({ standIn }, use) => use(standIn.address),
  geolocation: ({ server }, use) => use(toGps(server.state.projects[0]!.position)),

  phone: [{}, { option: true }],
  faults: ({}, use) => use([]),
  page: async ({ page, phone, faults }, use) => {
    const note = (text: string) => {
      // A lost connection is no fault of the app.
      if (/\b(Type|Reference|Range)Error\b/.test(text) && !text.includes('Failed to fetch')) faults.push(text)
    }
    page.on('pageerror', error => note(String(error.stack)))
    page.on('console', message => note(message.text()))

    await page.addInitScript(setClockBack, behind)
    await page.addInitScript(lackOfOldPhones)
    await page.addInitScript(answers => {
      // The app puts its own record here while it starts, and must find these answers in it at once.
      let testAnswers: object = answers
      Object.defineProperty(window, 'testAnswers', {
        get: () => testAnswers,
        set: (record: object) => { testAnswers = Object.assign(record, answers) },
      })
    }, phone)
    await use(page)
    expect(faults, APP_FAULTS).toEqual([])
  },

  signIn: ({ page, server, standIn }, use) => use((account, route) => signIn(page, server, standIn.address, account, route)),
  top: ({ page }, use) => use(page.locator('section.page:not([inert])')),
})
