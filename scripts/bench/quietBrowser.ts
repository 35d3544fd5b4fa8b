/*
 * Starts Chromium and speaks its DevTools protocol directly, over two pipes. `order` gives each
 * message a number and leaves a callback in `waiting`; the listener on `replies` finds the
 * callback by that number and settles the promise. Phones share the one process and its pipes, and
 * a session id tells their messages apart. Whoever opens the browser has to close it, or the
 * process and its profile folder remain.
 */
import { spawn } from 'node:child_process'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Readable, Writable } from 'node:stream'
import { needChromium } from '../chromium'
import { SLOW_DOWN } from './phone'

interface Reply {
  id: number
  result: unknown
  error?: { message: string }
}

/** What a page is opened and asked with. */
export interface QuietPage {
  goto(address: string): Promise<unknown>
  evaluate<Answer, Given>(run: (given: Given) => Answer | Promise<Answer>, given: Given): Promise<Answer>
}

/**
 * A browser that tells nobody what its pages load. The tool of the journeys hears of every request, and a page with
 * seventy of them, such as home, starts a third later for that.
 */
export async function openQuietBrowser() {
  const profile = await mkdtemp(join(tmpdir(), 'bench-'))
  const options = ['--headless', '--no-sandbox', '--disable-gpu', '--disable-software-rasterizer', '--remote-debugging-pipe']
  const browser = spawn(needChromium(), [...options, `--user-data-dir=${profile}`], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
  })
  // With `--remote-debugging-pipe` Chromium reads orders from file descriptor 3 and writes replies
  // to 4, so the places in `stdio` matter.
  const [, , , orders, replies] = browser.stdio as unknown as [null, null, null, Writable, Readable]

  const waiting = new Map<number, (reply: Reply) => void>()
  let unread = ''
  // Decoding in the stream keeps a character whole when its bytes come in two chunks.
  replies.setEncoding('utf8').on('data', (text: string) => {
    // A zero byte ends each message, but a chunk may end anywhere. From `A\0B` the `A` is read and
    // `B` kept; when `C\0` follows, `BC` is read and nothing is left over.
    const whole = (unread + text).split('\0')
    unread = whole.pop()!
    // Chromium also reports events, which have no id. They find no callback and are dropped.
    for (const reply of whole.map(part => JSON.parse(part) as Reply)) waiting.get(reply.id)?.(reply)
  })

  let last = 0
  const order = <Result>(method: string, params: object = {}, sessionId?: string) => new Promise<Result>((resolve, reject) => {
    const id = ++last
    // Entered before the order is written, so that its reply can't come too early.
    waiting.set(id, ({ result, error }) => {
      waiting.delete(id)
      if (error) reject(new Error(`${method}: ${error.message}`))
      else resolve(result as Result)
    })
    orders.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
  })

  return {
    /** A cheap phone that has never seen the app. */
    async openPhone() {
      // A context has its own cookies, storage and cache, which makes the phone a new one without
      // another process.
      const { browserContextId } = await order<{ browserContextId: string }>('Target.createBrowserContext')
      const { targetId } = await order<{ targetId: string }>('Target.createTarget', { url: 'about:blank', browserContextId })
      // `flatten` lets the orders for this page travel over the same pipe, marked with the session
      // id.
      const { sessionId } = await order<{ sessionId: string }>('Target.attachToTarget', { targetId, flatten: true })
      // The size, touch and speed are set while the page is still blank, so the app meets them
      // from its first moment.
      await order('Emulation.setDeviceMetricsOverride', { width: 390, height: 844, deviceScaleFactor: 1, mobile: true }, sessionId)
      await order('Emulation.setTouchEmulationEnabled', { enabled: true }, sessionId)
      await order('Emulation.setCPUThrottlingRate', { rate: SLOW_DOWN }, sessionId)

      const page: QuietPage = {
        // Answers without waiting for the page to finish loading. The function given to `evaluate`
        // has to wait for what it needs.
        goto: address => order('Page.navigate', { url: address }, sessionId),
        // The function travels as its source text, so it can't use variables from around it. What
        // it needs comes through `given` and has to survive JSON.
        async evaluate(run, given) {
          // The compiler wraps named functions in this helper, also those that run inside the page.
          const expression = `globalThis.__name = value => value; (${String(run)})(${JSON.stringify(given)})`
          const params = { expression, awaitPromise: true, returnByValue: true }
          const { result, exceptionDetails } =
            await order<{ result: { value: never }; exceptionDetails?: object }>('Runtime.evaluate', params, sessionId)
          // An error thrown inside the page still arrives as a successful reply, so `order`
          // doesn't reject for it.
          if (exceptionDetails) throw new Error(JSON.stringify(exceptionDetails))
          return result.value
        },
      }
      return { page, close: () => order('Target.disposeBrowserContext', { browserContextId }) }
    },
    async close() {
      // Listens before giving the order, since the process may end at once. The profile goes last,
      // because a running browser still writes to it.
      const closed = new Promise(resolve => browser.once('close', resolve))
      await order('Browser.close')
      await closed
      await rm(profile, { recursive: true, force: true })
    },
  }
}
