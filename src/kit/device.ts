import { Capacitor } from '@capacitor/core'
import { answer } from './testAnswers'

export type Platform = 'android' | 'ios' | 'web'

export interface Device {
  appName: string
  versionName: string
  versionCode: number
  /** The version of the web part, where it is newer than the installed app. */
  resourceVersion?: string
  brand: string
  model: string
  osName: string
  osVersion: string
}

export const platform = (): Platform => answer('platform') ?? (Capacitor.getPlatform() as Platform)

/** Whether the phone's own capabilities are there to be called. */
export const onPhone = () => Capacitor.isNativePlatform()

/** Facts that don't change while the app runs; a text is empty where a browser doesn't tell. */
export const device: Device = {
  appName: 'Tandrel',
  versionName: '',
  versionCode: 0,
  brand: '',
  model: '',
  osName: '',
  osVersion: '',
}

/** Runs once before the app mounts. */
export async function loadDevice(build: Pick<Device, 'versionName' | 'versionCode'>) {
  Object.assign(device, build, onPhone() && await installedApp(), answer('device'))
}

async function installedApp(): Promise<Partial<Device>> {
  const [{ App }, { Device }] = await Promise.all([import('@capacitor/app'), import('@capacitor/device')])
  const [app, phone] = await Promise.all([App.getInfo(), Device.getInfo()])
  return {
    versionName: app.version,
    versionCode: Number(app.build),
    brand: phone.manufacturer,
    model: phone.model,
    osName: phone.operatingSystem,
    osVersion: phone.osVersion,
  }
}

/** The app stands in a column of phone width on a wide screen. */
export const windowWidth = () => document.getElementById('app')?.clientWidth || window.innerWidth
