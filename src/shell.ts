import { watch } from 'vue'
import { checkForUpdate } from '@/common/appUpdate'
import { sessionToken } from '@/common/session'
import { useStore } from '@/common/store'
import { bridgeReady, onForeground } from '@/kit/appLife'
import { platform } from '@/kit/device'
import { addShortcuts, clearLaunchArguments, launchArguments, onNewIntent, takeShortcutPath } from '@/kit/launch'
import { log } from '@/kit/log'
import { openAddress, replaceByAddress, replacePage, topPage, topRoute } from '@/kit/pages'
import { onPushReceived, onPushTapped, showLocalNotification } from '@/kit/push'
import { onReplacedElsewhere } from '@/kit/storage'

/** Has nothing to show, and gives its place to the first real page. */
export const START_PAGE = 'pages/user/startPage'

/** Runs once, when the app has been launched. */
export function startShell() {
  watch(topPage, page => { if (page?.route === START_PAGE) void leaveStartPage() }, { immediate: true })
  setTimeout(() => void checkForUpdate(false), 500)

  const setUp = foregroundSetUp()
  // Somebody else has signed in, in another tab of the browser: nothing that stands here is theirs.
  onReplacedElsewhere('phone', () => window.location.replace(window.location.pathname))
  onForeground(() => {
    useStore().restore()
    const check = setInterval(() => {
      if (!bridgeReady()) return
      clearInterval(check)
      void setUp()
    }, 50)
  })
}

async function leaveStartPage() {
  if (await startedByShortcut()) return
  await replacePage(sessionToken() ? '/pages/user/index/index' : '/pages/user/login/login')
  setTimeout(fetchAhead, 1000)
}

/** What the first tap needs comes while somebody still reads or types. */
function fetchAhead() {
  void import('./pageFiles')
  void import('./pages/user/index/index.vue')
  void import('./common/members')
}

async function startedByShortcut() {
  try {
    const path = platform() === 'android' && await takeShortcutPath()
    if (path) await replaceByAddress(path)
    return Boolean(path)
  } catch (error) {
    log.warn('快捷方式启动失败', error)
    return false
  }
}

/** One failing step must not keep the others from running. */
async function guarded(failure: string, step: () => unknown) {
  try {
    await step()
  } catch (error) {
    log.warn(failure, error)
  }
}

function foregroundSetUp() {
  let listensForIntents = false
  let listensForPushes = false

  return async () => {
    const isAndroid = platform() === 'android'
    if (isAndroid && !listensForIntents) {
      listensForIntents = true
      onNewIntent(() => setTimeout(openShortcut))
    }

    setTimeout(async () => {
      await guarded('启动参数处理失败', openLaunchPage)
      if (isAndroid) await openShortcut()
    }, 100)

    if (isAndroid) {
      await guarded('快捷方式添加失败', () =>
        addShortcuts([{ id: 'share', title: '前往分享', icon: '/static/img/share/72x72.png', path: '/pages/share/share' }]))
    }

    if (!listensForPushes) {
      listensForPushes = true
      await guarded('推送监听失败', listenForPushes)
    }
  }
}

async function openLaunchPage() {
  const text = await launchArguments()
  if (!text) return
  try {
    const address = platform() === 'android' ? (JSON.parse(text) as { query?: string }).query : text.slice(21)
    if (address) await openAddress(address)
  } finally {
    // The next foreground must not open the page again.
    await clearLaunchArguments()
  }
}

const openShortcut = () => guarded('intent 跳转失败', async () => {
  // From the start page a pending shortcut opens anyway.
  if (!topRoute() || topRoute() === START_PAGE) return
  const path = await takeShortcutPath()
  if (path && path.replace(/^\//, '').split('?')[0] !== topRoute()) await openAddress(path)
})

const listenForPushes = () => Promise.all([
  onPushTapped(payload => {
    if (payload.redirect_url) void openAddress(payload.redirect_url)
  }),
  // No system shows by itself what comes while the app runs.
  onPushReceived(payload => showLocalNotification({
    title: payload.title || '通知标题',
    content: payload.content || '通知内容',
    payload,
  })),
])
