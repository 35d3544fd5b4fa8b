import type { Contact } from './contacts'
import type { Device, Platform } from './device'
import type { Position } from './location'
import type { PermissionName } from './permissions'
import type { PushPayload } from './push'
import type { ScanResult } from './scanner'

/** What a test says in the phone's place. Whatever it leaves out, the browser answers. */
export interface PhoneAnswers {
  platform: Platform
  device: Partial<Device>
  bridgeReady: boolean
  position: Position | { errMsg: string }
  /** What the user picks or films next, as files or data addresses; an empty list is a cancel. */
  files: (Blob | string)[]
  scan: ScanResult
  /** `allows` means not granted yet, but the user will agree. */
  permissions: Partial<Record<PermissionName, 'granted' | 'allows' | 'refuses'>>
  pushClientId: string
  launchArguments: string
  shortcutPath: string
  contacts: Contact[]
  installedApps: string[]
  chatService: boolean
  /** Collects what the app does with the phone, in place of doing it. */
  deeds: { deed: string; details: unknown }[]
}

/** What happens to a phone: `dispatchEvent(new CustomEvent('phone:pushTapped', { detail: payload }))`. */
interface PhoneEvents {
  pushTapped: PushPayload
  pushReceived: PushPayload
  newIntent: null
}

declare global {
  interface Window { testAnswers: Partial<PhoneAnswers> }
}

export const testAnswers: Partial<PhoneAnswers> = {}

const isOn = import.meta.env.DEV || import.meta.env.VITE_TEST_ANSWERS === 'on'

if (isOn) Object.assign(window, { testAnswers })

export const answer = <N extends keyof PhoneAnswers>(name: N): PhoneAnswers[N] | undefined =>
  isOn ? testAnswers[name] : undefined

/** True when a test has taken note of the deed, which then isn't done. */
export function noted(deed: string, details?: unknown) {
  return Boolean(answer('deeds')?.push({ deed, details }))
}

export function onTestEvent<N extends keyof PhoneEvents>(name: N, heard: (detail: PhoneEvents[N]) => void) {
  if (isOn) window.addEventListener(`phone:${name}`, event => heard((event as CustomEvent).detail))
}
