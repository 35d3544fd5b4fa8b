import type { App } from 'vue'
import { app_type, app_ver, theme } from '@/config'
import { api } from './api'
import { copy } from './format'
import { m } from './m'
import { p } from './p'
import { useStore } from './store'
import { tree } from './tree'

const fixed = { api, p, tree, m, copy, app_type, app_ver, ...theme }

type Store = ReturnType<typeof useStore>

declare module 'vue' {
  interface ComponentCustomProperties extends Readonly<typeof fixed> {
    readonly userInfo: Store['userInfo']
    readonly hasLogin: boolean
  }
}

/** Templates, and a developer in the browser's console, may use the shared members by name. */
export function installMembers(app: App) {
  for (const target of import.meta.env.DEV ? [app.config.globalProperties, globalThis] : [app.config.globalProperties]) {
    Object.assign(target, fixed)
    Object.defineProperties(target, {
      userInfo: { get: () => useStore().userInfo, configurable: true },
      hasLogin: { get: () => useStore().hasLogin, configurable: true },
    })
  }
}
