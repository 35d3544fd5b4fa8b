import type { Contact } from './contacts'
import type { Device, Platform } from './device'
import type { Position } from './location'
import type { PermissionName } from './permissions'
import type { PushPayload } from './push'
import type { ScanResult } from './scanner'

/** What a test says in the phone's place. Whatever it leaves out, the browser answers. */
export interface PhoneAnswers {
  /** Where the company's server is, unless at the app's own address. */
  server: string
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
  /** Collects what the app does with the phone, in place of doing it. */
  actions: { action: string; details: unknown }[]
}

/** What happens to a phone: `dispatchEvent(new CustomEvent('phone:pushTapped', { detail: payload }))`. */
interface PhoneEvents {
  pushTapped: PushPayload
  pushReceived: PushPayload
  newIntent: null
  back: null
}

declare global {
  interface Window {
    /** A test may fill it before the app starts. */
    testAnswers: Partial<PhoneAnswers>
  }
}

const isOn = import.meta.env.DEV || import.meta.env.VITE_TEST_ANSWERS === 'on'

export const testAnswers: Partial<PhoneAnswers> = isOn ? (window.testAnswers ??= {}) : {}

export const answer = <N extends keyof PhoneAnswers>(name: N): PhoneAnswers[N] | undefined =>
  isOn ? testAnswers[name] : undefined

/** An answer that holds once. */
export function takeAnswer<N extends keyof PhoneAnswers>(name: N) {
  const given = answer(name)
  if (isOn) delete testAnswers[name]
  return given
}

/** True when a test has taken note of the action, which then isn't done. */
export function noted(action: string, details?: unknown) {
  return Boolean(answer('actions')?.push({ action, details }))
}

export function onTestEvent<N extends keyof PhoneEvents>(name: N, heard: (detail: PhoneEvents[N]) => void) {
  if (isOn) window.addEventListener(`phone:${name}`, event => heard((event as CustomEvent).detail))
}
