import type { PermissionState } from '@capacitor/core'
import { onPhone, platform } from './device'
import { answer, noted } from './testAnswers'

export type PermissionName =
  | 'CAMERA'
  | 'READ_EXTERNAL_STORAGE'
  | 'WRITE_EXTERNAL_STORAGE'
  | 'READ_CONTACTS'
  | 'ACCESS_FINE_LOCATION'
  | 'CALL_PHONE'
  | 'RECORD_AUDIO'

type Granted = Record<PermissionName, boolean>

interface Permission {
  check(): Promise<PermissionState | 'limited'>
  request(): Promise<PermissionState | 'limited'>
}

/**
 * What Android asks for. The rest needs no permission: the system's own pickers hand over what the user picks, files
 * stay in the app's folder, and the dialler lets the user place the call.
 */
const asked: Partial<Record<PermissionName, () => Promise<Permission>>> = {
  async CAMERA() {
    const { Camera } = await import('@capacitor/camera')
    return {
      check: async () => (await Camera.checkPermissions()).camera,
      request: async () => (await Camera.requestPermissions({ permissions: ['camera'] })).camera,
    }
  },
  async ACCESS_FINE_LOCATION() {
    const { Geolocation } = await import('@capacitor/geolocation')
    return {
      // It fails while the phone's location is switched off, which the reading itself reports better.
      check: async () => Geolocation.checkPermissions().then(({ location }) => location, () => 'granted'),
      request: async () => (await Geolocation.requestPermissions()).location,
    }
  },
  async READ_CONTACTS() {
    const { CapacitorContacts } = await import('@capgo/capacitor-contacts')
    return {
      check: async () => (await CapacitorContacts.checkPermissions()).readContacts,
      request: async () => (await CapacitorContacts.requestPermissions({ permissions: ['readContacts'] })).readContacts,
    }
  },
  async RECORD_AUDIO() {
    const { CapacitorAudioRecorder } = await import('@capgo/capacitor-audio-recorder')
    return {
      check: async () => (await CapacitorAudioRecorder.checkPermissions()).recordAudio,
      request: async () => (await CapacitorAudioRecorder.requestPermissions()).recordAudio,
    }
  },
}

/** iOS and browsers ask by themselves, when the capability is used, and count as granted. */
export const grantedPermissions = (names: PermissionName[]) => judge(names, 'check')

export const requestPermissions = (names: PermissionName[]) => judge(names, 'request')

async function judge(names: PermissionName[], way: keyof Permission): Promise<Granted> {
  const granted = {} as Granted
  // One after the other: the system shows one question at a time.
  for (const name of names) granted[name] = platform() !== 'android' || await isGranted(name, way)
  return granted
}

async function isGranted(name: PermissionName, way: keyof Permission) {
  const prepared = answer('permissions')?.[name]
  if (prepared) return prepared === 'granted' || (prepared === 'allows' && way === 'request')
  const permission = onPhone() && await asked[name]?.()
  return !permission || ['granted', 'limited'].includes(await permission[way]())
}

/** Whether the app may use the camera, on iOS too. */
export async function cameraAuthorized() {
  if (!onPhone()) return isGranted('CAMERA', 'check')
  const { Camera } = await import('@capacitor/camera')
  return (await Camera.checkPermissions()).camera === 'granted'
}

/** Whether the position can be read without a question to the user, on iOS and in a browser too. */
export async function locationAuthorized() {
  const prepared = answer('permissions')?.ACCESS_FINE_LOCATION
  if (prepared) return prepared === 'granted'
  const { Geolocation } = await import('@capacitor/geolocation')
  return Geolocation.checkPermissions().then(({ location }) => location === 'granted', () => false)
}

export async function openAppSettings() {
  if (noted('openAppSettings') || !onPhone()) return
  const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
  await NativeSettings.open({ optionAndroid: AndroidSettings.ApplicationDetails, optionIOS: IOSSettings.App })
}
