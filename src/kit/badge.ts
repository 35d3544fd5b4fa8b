import { onPhone } from './device'
import { log } from './log'
import { noted } from './testAnswers'

/** The number at the app's icon; 0 and below clear it. A launcher without badges is no failure. */
export async function setBadge(count: number) {
  if (noted('setBadge', count)) return
  try {
    if (onPhone()) {
      const { Badge } = await import('@capawesome/capacitor-badge')
      await (count > 0 ? Badge.set({ count }) : Badge.clear())
    } else {
      await (count > 0 ? navigator.setAppBadge?.(count) : navigator.clearAppBadge?.())
    }
  } catch (error) {
    log.info('角标不可用', error)
  }
}
