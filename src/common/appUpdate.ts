import { app_ver } from '@/config'
import { device, platform } from '@/kit/device'
import { askModal, showToast } from '@/kit/feedback'
import { log } from '@/kit/log'
import { openBrowser } from '@/kit/otherApps'
import { storage } from '@/kit/storage'
import { settingsOf, type Numeric } from './answers'
import { accounts } from './api/accounts'
import { m } from './m'
import type { RequestOptions } from './request'

interface NewestVersion {
  status: Numeric
  downloadUrl?: string
  versionName?: string
  versionCode?: Numeric
  versionInfo?: string
}

interface InstalledVersion {
  versionCode: number
  versionName: string
}

const versionQuery = ({ versionCode, versionName }: InstalledVersion, setupPage: boolean) => ({
  version: versionCode,
  versionName,
  setupPage,
  type: app_ver,
  appType: platform() === 'android' ? 1101 : 1102,
  device_brand: device.brand,
})

/** The server's newest version, for a page to show; empty when the server names none. */
export const readNewestVersion = async (options?: RequestOptions) =>
  settingsOf(await accounts.getVersion<NewestVersion>(versionQuery(device, false), options))

/** Whether the server's newest version is newer than the installed one. */
export const isNewer = ({ versionCode }: Partial<NewestVersion>) => device.versionCode < Number(versionCode)

/** Asks the server for a newer version and hands it on; says that there is none only to somebody who asked. */
export async function getServerNo(installed: InstalledVersion, isPrompt = false, onNewVersion?: (version: NewestVersion) => void) {
  try {
    const { data } = await accounts.getVersion<NewestVersion>(versionQuery(installed, isPrompt))
    if (Number(data?.status) === 1) {
      storage.set('updateTime', m().format('YYYYMMDD'))
      onNewVersion?.(data)
    } else if (isPrompt) {
      showToast('暂无新版本')
    }
  } catch (error) {
    log.warn('版本检查失败', error)
  }
}

/** The system downloads and installs the package, and checks its signature. */
async function offer({ downloadUrl = '', versionName, versionInfo }: NewestVersion) {
  const canInstall = platform() !== 'web' && downloadUrl.startsWith('https://')
  const confirmed = await askModal({
    title: `发现新版本 ${versionName ?? ''}`,
    text: versionInfo,
    outlivesPages: true,
    confirmText: canInstall ? '立即更新' : '知道了',
    cancelText: canInstall ? '以后再说' : null,
  })
  if (confirmed && canInstall) await openBrowser(downloadUrl)
}

/** A browser always runs the newest version; it only answers those who ask. */
export const checkForUpdate = async (isPrompt: boolean) => {
  if (isPrompt || platform() !== 'web') await getServerNo(device, isPrompt, offer)
}
