import { once } from 'node:events'
import type { Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { serve, type HttpBindings } from '@hono/node-server'
import type { Browser, Page } from '@playwright/test'
import config from '../../playwright.config'
import { createStandIn } from '../../server/app'
import { accounts } from '../../server/accounts'
import { signIn } from '../../tests/signIn'
import { faults, type Fault } from './answers'
import type { App } from './app'
import { look, type Seen } from './seen'
import { findTargets, markTargets, type Target } from './targets'

/** Somebody who has logged in before, or nobody. */
export type User = keyof typeof accounts | 'nobody'

/** It asks the server nothing, and lies below the page that is tried. */
const QUIET_PAGE = 'pages/user/index/superManagerDesc'

interface Call {
  path: string
  /** What the server was told, where that changed its records or was refused. */
  change?: string
}

declare global {
  interface Window {
    fault?: Fault
  }
}

/** Runs in the page, before the app. */
function preparePage() {
  window.testAnswers = { actions: [] }
  // The app's own clock ends a call that nobody answers.
  const later = window.setTimeout
  window.setTimeout = ((run: () => void, ms = 0, ...rest: []) =>
    later(run, window.fault === 'silent' && ms >= 60000 ? 100 : ms, ...rest)) as typeof later
  Object.defineProperty(navigator, 'onLine', { get: () => window.fault !== 'offline' })
}

const IS_FAULT = /\b(Type|Reference|Range|Syntax|URI)Error\b(?!: Failed to fetch)|\[Vue warn\]: (?!Unhandled error)/

/** A phone that runs the app with a server of its own, whose answers meet the faults. */
export class Phone {
  page!: Page
  user: User = 'nobody'
  private address = ''
  private readonly server
  private errors: string[] = []
  private fault?: Fault
  /** The one operation that the fault meets. */
  private only?: string
  private held?: Promise<void>
  /** The last deed has left the app in a state that nothing should build on. */
  isTroubled = false
  /** What the app has asked and told the server since the last deed began. */
  calls: Call[] = []
  /** The page that was opened on purpose. */
  private visited = ''
  /** What it asks by itself. */
  private usual: string[] = []
  private underway = 0
  /** Nothing has moved since the last look. */
  private calm = false

  constructor(private readonly app: App) {
    this.server = createStandIn({ dist: app.dist })
  }

  async switchOn(browser: Browser) {
    const http = serve({ fetch: (request, env) => this.answer(request, env as HttpBindings), port: 0 }) as Server
    await once(http, 'listening')
    // The run needn't wait for it to end.
    http.unref()
    this.address = `http://localhost:${(http.address() as AddressInfo).port}`
    const context = await browser.newContext({
      ...config.use,
      deviceScaleFactor: 1,
      reducedMotion: 'reduce',
      geolocation: { latitude: 31.23, longitude: 121.47 },
    })
    // The compiler wraps named functions in this helper, also those that run inside the page.
    await context.addInitScript('globalThis.__name = value => value')
    await context.addInitScript(preparePage)
    await context.addInitScript(markTargets)
    const note = (text: string) => { if (IS_FAULT.test(text)) this.errors.push(this.app.describe(text)) }
    context.on('weberror', error => note(String(error.error().stack)))
    context.on('console', message => { if (/warning|error/.test(message.type())) note(message.text()) })
    this.page = await context.newPage()
  }

  /** Starts the app anew, with fresh records. */
  async start() {
    this.server.reset()
    // Any address of the same origin will do to empty its storage while the app doesn't run.
    await this.page.goto(`${this.address}/favicon.svg`)
    await this.page.evaluate(() => {
      localStorage.clear()
      sessionStorage.clear()
    })
    if (this.user === 'nobody') await this.page.goto(`${this.address}/#/${QUIET_PAGE}`)
    else await signIn(this.page, this.server, this.address, accounts[this.user], `/${QUIET_PAGE}`)
    this.calm = false
    return this.look()
  }

  private async answer(request: Request, { incoming }: HttpBindings) {
    const { fault } = this
    this.calm = false
    this.underway++
    const answer = await this.answerUnder(fault, request).finally(() => { this.underway-- })
    this.calm = false
    if (answer) return answer
    if (fault === 'offline' || fault === 'lost') incoming.socket.destroy()
    return new Promise<never>(() => {})
  }

  private async answerUnder(fault: Fault | undefined, request: Request) {
    const { pathname: path } = new URL(request.url)
    const usual = async () => this.server.fetch(request)
    // The app's own files come along with it.
    if (request.headers.get('sec-fetch-dest') !== 'empty') {
      const file = await usual()
      if (path.startsWith('/assets/')) file.headers.set('cache-control', 'max-age=3600')
      return file
    }
    const call: Call = { path }
    this.calls.push(call)
    if (fault && (!this.only || this.only === path)) return faults[fault](usual)

    const before = JSON.stringify(this.server.state)
    const answer = await usual()
    const { status = 1000 } = await answer.clone().json().catch(() => ({}))
    const isOurs = path.startsWith('/api/')
    if (isOurs && (status !== 1000 || before !== JSON.stringify(this.server.state))) call.change = `${path} ${this.told(path)}`
    await this.held
    return answer
  }

  /** What the server was told last, without what makes each request unique. */
  private told(path: string) {
    const received = this.server.sent(path.replace('/api/', '')).at(-1)
    return JSON.stringify(received?.params, (name, value) => (/^(randstr|timestamp|sign)$/.test(name) ? undefined : value))
  }

  /** Does something under a fault, and tells what the user sees afterwards. */
  async suffer(deed: () => Promise<unknown>, fault?: Fault, only?: string): Promise<Seen> {
    Object.assign(this, { fault, only, errors: [], calls: [], isTroubled: true })
    try {
      await this.page.evaluate(fault => { window.fault = fault }, fault)
      await deed()
      const seen = await this.look()
      const troubles = [...seen.troubles, ...this.errors]
      this.isTroubled = troubles.length > 0
      return { ...seen, troubles }
    } finally {
      this.fault = undefined
    }
  }

  /** How many records the server keeps; whoever logs in or asks for a code once more gets another one. */
  countRecords = () => Object.entries(this.server.state)
    .reduce((sum, [name, table]) => sum + (Array.isArray(table) && !/^(sessions|smsCodes)$/.test(name) ? table.length : 0), 0)

  /** The server's answers arrive only when the deed is done. */
  async holdingAnswers(deed: () => Promise<unknown>) {
    let release = () => {}
    this.held = new Promise(resolve => { release = resolve })
    await deed().finally(release)
  }

  /** What the user sees once everything has come; what stays unfinished gets more time. */
  async look(): Promise<Seen> {
    let message = ''
    for (let tries = 0; ; tries++) {
      const seen = await this.glance()
      message ||= seen.message
      if (!seen.unfinished || tries === 6) return { ...seen, message }
      await this.pass(250)
    }
  }

  /** What stands there now, finished or not. */
  async glance() {
    await this.settle()
    return this.page.evaluate(look)
  }

  private async settle() {
    while (!this.calm || this.underway) {
      this.calm = true
      await this.pass(150)
    }
  }

  /** Waits for as many frames as a phone paints in that time: a busy computer gets longer. */
  pass(milliseconds: number) {
    return this.page.evaluate(async frames => {
      for (let frame = 0; frame < frames; frame++) await new Promise(requestAnimationFrame)
    }, milliseconds / 16)
  }

  /** Opens a page on top of the quiet one. */
  async open(address: string) {
    this.calm = false
    await this.page.evaluate(hash => { location.hash = hash }, `#/${address}${address.includes('?') ? '' : '?'}`)
    await this.page.locator('section.page').nth(1).waitFor({ state: 'attached', timeout: 60_000 })
    await this.pass(100)
  }

  /** Opens a page without any fault. */
  async visit(address: string) {
    const seen = await this.suffer(() => this.open(address))
    this.visited = seen.address
    this.usual = this.calls.map(({ path }) => path)
    return seen
  }

  /** A tap has made the app ask or tell the server something. */
  hasCalled = () => this.calls.some(({ path }) => !this.usual.includes(path))

  /** Whoever has saved something is often led away a little later. */
  async follow() {
    const { address } = await this.glance()
    if (address === this.visited && this.hasCalled()) await this.pass(1500)
  }

  leave = async () => {
    this.calm = false
    await this.page.goBack()
    await this.pass(250)
  }

  /** What can be tapped once the page is filled in. */
  async targets(name?: string) {
    await this.settle()
    return this.page.evaluate(findTargets, name)
  }

  async tap({ place }: Target) {
    this.calm = false
    await this.page.touchscreen.tap(...place)
  }
}
