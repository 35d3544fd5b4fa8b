import { createPinia } from 'pinia'
import { createApp, watchEffect, type Component } from 'vue'
import App from './App.vue'
import { installMembers } from '@/common/members'
import { endWithUser } from '@/common/store'
import { exitApp, onPhoneBack } from '@/kit/appLife'
import { loadDevice } from '@/kit/device'
import { feedback } from '@/kit/feedback'
import { log } from '@/kit/log'
import { pageStack, pressBack, startPageStack } from '@/kit/pages'
import { pressEffect } from '@/kit/pressEffect'
import { loadStorage } from '@/kit/storage'
import { guardTaps } from '@/kit/taps'
import { version, versionCode } from '../package.json'
import { theme } from './config'
import { pageTable, windowDefaults } from './pages'
import { startShell } from './shell'
import './style.css'

const files = import.meta.glob<{ default: Component }>('./pages/**/*.vue')
const loaders = {
  ...Object.fromEntries(Object.entries(files).map(([path, load]) => [path.slice(2, -4), load])),
  // The one route outside `pages`.
  'components/vek/Download': () => import('./components/upload/DownloadPage.vue'),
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
  installMembers(app)
  guardTaps()
  // The launch picture stands until there is a page, or the question what to do without one.
  const launched = watchEffect(() => {
    if (!pageStack.value.length && !feedback.modals.value.length) return
    app.mount('#app')
    launched()
  }, { flush: 'post' })
  await startPageStack({ table: pageTable, defaults: windowDefaults, loaders, entry: 'pages/user/startPage', exitApp })

  onPhoneBack(pressBack)
  startShell()
}

void start()
