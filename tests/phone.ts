import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { test as base } from './app'
import { createPlugins, type Kind } from './phonePlugins'
import { loginOf } from './signIn'

export { accounts, expect } from './app'

const bridge = readFileSync('node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js', 'utf8')

interface Call {
  callbackId: string
  pluginId: string
  methodName: string
  options: { eventName?: string }
}

declare global {
  interface Window {
    callPhone(call: string): void
    Capacitor: {
      fromNative(result: object): void
      nativePromise(plugin: string, method: string, options?: object): Promise<unknown>
    }
  }
}

/** Runs in the page before the app does. */
function openBridge({ kind, origin, headers }: { kind: Kind; origin: string; headers: object[] }) {
  const bridge = { postMessage: (call: unknown) => window.callPhone(typeof call === 'string' ? call : JSON.stringify(call)) }
  Object.assign(window, {
    ...kind === 'android' ? { androidBridge: bridge } : { webkit: { messageHandlers: { bridge } } },
    Capacitor: { PluginHeaders: headers, Plugins: {} },
    CapacitorNativeConfig: { httpEnabled: true },
    WEBVIEW_SERVER_URL: origin,
  })
}

/** Puts the page into a phone: its files lie on `disk`, and the phone's own bridge leads to its plugins. */
async function createPhone(page: Page, kind: Kind, origin: string, disk: string, coords: object) {
  const { phone, plugins, find } = createPlugins(kind, disk, coords)
  const start: { event?: string; data?: object } = {}
  // Whoever asked may be gone by now.
  const answer = (callbackId: string, result: object) =>
    page.evaluate(result => window.Capacitor.fromNative(result), { callbackId, ...result }).catch(() => {})

  async function hear({ callbackId, pluginId, methodName, options }: Call) {
    if (methodName === 'addListener') {
      if (start.event === options.eventName) await answer(callbackId, { success: true, data: start.data })
      return
    }
    const methods = plugins[pluginId as keyof typeof plugins] as Record<string, (options: object) => unknown> | undefined
    try {
      await answer(callbackId, { success: true, data: await methods?.[methodName]?.(options) })
    } catch (error) {
      const { message, code } = error as Error & { code?: string }
      await answer(callbackId, { success: false, error: { message, code } })
    }
  }

  const headers = Object.entries(plugins).map(([name, methods]) => ({
    name,
    methods: [
      { name: 'addListener' },
      { name: 'removeListener' },
      ...Object.keys(methods).map(method => ({ name: method, rtype: /load$/.test(method) ? 'callback' : 'promise' })),
    ],
  }))
  await page.exposeFunction('callPhone', (call: string) => hear(JSON.parse(call) as Call))
  await page.addInitScript(openBridge, { kind, origin, headers })
  await page.addInitScript(bridge)
  await page.route('**/_capacitor_file_/**', route =>
    route.fulfill({ path: find({ path: decodeURIComponent(route.request().url().split('/_capacitor_file_')[1]!) }) }))
  await page.route('**/_capacitor_http_interceptor_?*', route =>
    route.continue({ url: new URL(route.request().url()).searchParams.get('u')! }))
  return Object.assign(phone, {
    /** The user starts the app by tapping something. Android says so again each time that it starts the app anew. */
    startBy: (event: string, data: object) => Object.assign(start, { event, data }),
  })
}

export type Phone = Awaited<ReturnType<typeof createPhone>>

export const test = base.extend<{ kind: Kind; native: Phone }>({
  kind: ['android', { option: true }],
  // The same server under another name, so that the app has an origin of its own, as on a phone.
  baseURL: ({ standIn }, use) => use(standIn.address.replace('localhost', '127.0.0.1')),
  phone: ({ standIn }, use) => use({ server: standIn.address }),
  native: async ({ page, kind, baseURL, geolocation }, use, info) =>
    use(await createPhone(page, kind, baseURL!, info.outputPath('disk'), geolocation!)),
  signIn: ({ page, server, native }, use) => use(async (account, route = '') => {
    for (const [key, value] of Object.entries(await loginOf(server, account, route))) native.preferences.set(key, JSON.stringify(value))
    await page.goto('about:blank')
    await page.goto(route && `/#${route}`)
  }),
})
