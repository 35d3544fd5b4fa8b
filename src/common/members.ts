import type { App } from 'vue'
import { app_type, app_ver, theme } from '@/config'
import { api } from './api'
import { copy } from './format'
import { m } from './m'
import { p } from './p'
import { useStore } from './store'
import { tree } from './tree'

const fixed = { api, p, tree, m, copy, app_type, app_ver, ...theme }

/**
 * The shared members by name, for whoever works in the browser's console. Templates have them too, but without types, so that
 * none compiles that calls the server past its feature.
 */
export function installMembers(app: App) {
  for (const target of import.meta.env.DEV ? [app.config.globalProperties, globalThis] : [app.config.globalProperties]) {
    Object.assign(target, fixed)
    Object.defineProperties(target, {
      userInfo: { get: () => useStore().userInfo, configurable: true },
      hasLogin: { get: () => useStore().hasLogin, configurable: true },
    })
  }
}
