import { defineStore, type PiniaPluginContext } from 'pinia'
import { storage } from '@/kit/storage'
import { forgetLogin, keepLogin, storedLogin, type LoginAnswer, type SessionData } from './session'

export const useStore = defineStore('main', {
  state: () => ({
    hasLogin: false,
    userInfo: {} as SessionData,
  }),
  actions: {
    login(answer: LoginAnswer) {
      this.hasLogin = true
      this.userInfo = answer.data
      keepLogin(answer)
    },
    /** Takes up the session that the phone keeps. */
    restore() {
      const answer = storedLogin()
      if (!answer) return
      this.hasLogin = true
      this.userInfo = answer.data
    },
    logout() {
      this.hasLogin = false
      this.userInfo = {}
      forgetLogin()
    },
  },
})

/** What every page may know without asking: the current user's name, once the home page has loaded it. */
export const globalData = {
  get name() {
    return storage.get<{ Name?: string }>('info')?.Name ?? ''
  },
}

const endings = new Set<() => void>()

/** Whoever adds a store need not think of its end. */
export function endWithUser({ store, pinia }: PiniaPluginContext) {
  endings.add(() => {
    store.$dispose()
    delete pinia.state.value[store.$id]
  })
}

/** Every store begins anew when it is used next. */
export function endStores() {
  for (const end of endings) end()
  endings.clear()
}
