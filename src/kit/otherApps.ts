import { onPhone } from './device'
import { PhoneError } from './phoneError'
import { answer, noted } from './testAnswers'

const load = () => import('@capacitor/app-launcher')

/** Opens a web page outside the app. */
export async function openBrowser(url: string) {
  // An address from the server must not start anything but the browser.
  if (!/^https?:\/\//i.test(url)) throw new PhoneError(`openBrowser:fail not a web address ${url}`)
  await open(url)
}

/** `app` is a package name on Android, a URL scheme on iOS. */
export async function appInstalled(app: string) {
  if (!onPhone()) return answer('installedApps')?.includes(app) ?? false
  const { AppLauncher } = await load()
  return (await AppLauncher.canOpenUrl({ url: app })).value
}

/** Starts another app; `query` is a link of its own that names a page in it. */
export async function startApp(app: string, { query }: { query?: string } = {}) {
  await open(query?.includes('://') ? query : app)
}

/** Opens an app's page in the phone's store. */
export const openStore = (link: string) => open(link)

/** Puts the number into the phone's dialler; the user places the call. */
export function callNumber(phone: string) {
  if (!noted('callNumber', phone)) window.location.href = `tel:${encodeURIComponent(phone)}`
}

async function open(url: string) {
  if (noted('open', url)) return
  if (onPhone()) {
    const { AppLauncher } = await load()
    const { completed } = await AppLauncher.openUrl({ url })
    if (!completed) throw new PhoneError('手机无法打开')
  } else if (/^https?:/i.test(url)) {
    Object.assign(document.createElement('a'), { href: url, target: '_blank', rel: 'noopener' }).click()
  } else {
    throw new PhoneError('浏览器无法打开其他应用')
  }
}
