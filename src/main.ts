import { createPinia } from 'pinia'
import { createApp, type Component } from 'vue'
import App from './App.vue'
import { installMembers } from '@/common/members'
import { exitApp, onPhoneBack } from '@/kit/appLife'
import { loadDevice } from '@/kit/device'
import { log } from '@/kit/log'
import { pressBack, startPageStack } from '@/kit/pages'
import { pressEffect } from '@/kit/pressEffect'
import { loadStorage } from '@/kit/storage'
import { pageTable, windowDefaults } from './pages'
import { startShell } from './shell'
import './style.css'

const files = import.meta.glob<{ default: Component }>('./pages/**/*.vue')
const loaders = Object.fromEntries(Object.entries(files).map(([path, load]) => [path.slice(2, -4), load]))

// Whoever shows a failure has shown it by the time nobody catches it.
window.addEventListener('unhandledrejection', event => {
  log.warn('未处理的失败', event.reason)
  event.preventDefault()
})

async function start() {
  await Promise.all([loadStorage(), loadDevice({ versionName: '4.0.7', versionCode: 407 })])

  const app = createApp(App).use(createPinia()).directive('button', pressEffect)
  installMembers(app)
  await startPageStack({ table: pageTable, defaults: windowDefaults, loaders, entry: 'pages/user/startPage', exitApp })
  app.mount('#app')

  onPhoneBack(pressBack)
  startShell()
}

void start()
