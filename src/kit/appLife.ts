import { Capacitor } from '@capacitor/core'
import { onPhone, platform } from './device'
import { log } from './log'
import { answer, noted, onTestEvent } from './testAnswers'

const onVisibility = (state: DocumentVisibilityState) => (act: () => void) =>
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === state) act()
  })

/** When the app comes back from the background. The phone's camera and album may count as a way there and back. */
export const onAppShow = onVisibility('visible')
export const onAppHide = onVisibility('hidden')

/** Each time the app comes to the foreground, also right after launch. */
export function onForeground(act: () => void) {
  act()
  onAppShow(act)
}

/** Whether a field was left for something else in the app. While the whole app is away, it stays the one to type in. */
export const isLeftInApp = ({ target }: FocusEvent) => document.activeElement !== target

/** Whether the phone's capabilities can be called yet. */
export const bridgeReady = () => answer('bridgeReady') ?? (!onPhone() || Capacitor.isPluginAvailable('App'))

/** Android shows what was open before. The app stays alive, since starting anew takes a cheap phone seconds. */
export async function leaveApp() {
  if (noted('leaveApp')) return
  if (platform() === 'android' && onPhone()) await (await import('@capacitor/app')).App.minimizeApp()
}

/** Android's back key or gesture. */
export async function onPhoneBack(act: () => void) {
  onTestEvent('back', act)
  if (onPhone()) await (await import('@capacitor/app')).App.addListener('backButton', act)
}

export async function keepScreenOn(on: boolean) {
  try {
    const { KeepAwake } = await import('@capacitor-community/keep-awake')
    await (on ? KeepAwake.keepAwake() : KeepAwake.allowSleep())
  } catch (error) {
    log.info('屏幕常亮不可用', error)
  }
}
