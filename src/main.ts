import { createPinia } from 'pinia'
import { createApp, watchEffect } from 'vue'
import App from './App.vue'
import { sessionToken } from '@/common/session'
import { endWithUser } from '@/common/store'
import { entryPendingState, storedUser } from '@/features/account/userRecord'
import { leaveApp, onPhoneBack } from '@/kit/appLife'
import { loadDevice } from '@/kit/device'
import { feedback } from '@/kit/feedback'
import { log } from '@/kit/log'
import { pressBack, startPageStack, topRoute, type PageSettings } from '@/kit/pages'
import { readPlainNumbers } from '@/kit/plainNumbers'
import { pressEffect } from '@/kit/pressEffect'
import { loadStorage } from '@/kit/storage'
import { guardTaps, pressByKeys } from '@/kit/taps'
import { version, versionCode } from '../package.json'
import { theme } from './config'
import { firstPages, windowDefaults } from './firstPages'
import { START_PAGE, startShell } from './shell'
import './style.css'

const firstFiles = {
  'pages/user/startPage': undefined,
  'pages/user/login/login': () => import('./pages/user/login/login.vue'),
  'pages/user/index/index': () => import('./pages/user/index/index.vue'),
}

async function loadPage(route: string) {
  if (!Object.hasOwn(firstPages, route)) return (await import('./pageFiles')).loadPage(route)
  const first = route as keyof typeof firstPages
  return { settings: firstPages[first], component: (await firstFiles[first]?.())?.default }
}

// Whoever shows a failure has shown it by the time nobody catches it.
window.addEventListener('unhandledrejection', event => {
  log.warn('未处理的失败', event.reason)
  event.preventDefault()
})

/** Style sheets know the theme by these names. */
const colours = {
  '--theme': theme.$theme,
  '--theme-dark': theme.$theme_dark,
  '--theme-light': theme.$theme_light,
  '--theme-disabled': theme.$theme_disabled,
  '--summary': theme.$summaryBg,
}

async function start() {
  for (const [name, colour] of Object.entries(colours)) document.documentElement.style.setProperty(name, colour)
  await Promise.all([loadStorage(), loadDevice({ versionName: version, versionCode })])

  const app = createApp(App).use(createPinia().use(endWithUser)).directive('button', pressEffect)
  guardTaps()
  pressByKeys()
  readPlainNumbers()
  /** The shared members bring the whole catalogue of the server's operations, for which the login page needn't wait. */
  async function load(route: string) {
    const needsMembers = ![START_PAGE, 'pages/user/login/login'].includes(route)
    const [page, members] = await Promise.all([loadPage(route), needsMembers && import('@/common/members')])
    if (members) members.installMembers(app)
    return page
  }
  // The launch picture stands until there is a page to see, or the question what to do without one.
  const launched = watchEffect(() => {
    if (['', START_PAGE].includes(topRoute()) && !feedback.modals.value.length) return
    app.mount('#app')
    launched()
  }, { flush: 'post' })
  const maySee = (page: PageSettings) => page.public === true
    || (sessionToken() !== '' && (page.forNewcomers === true || !entryPendingState(storedUser() ?? {})))
  await startPageStack({ defaults: windowDefaults, load, entry: START_PAGE, maySee, leaveApp })

  onPhoneBack(pressBack)
  startShell()
}

void start()
