import { app_ver } from '@/config'
import { accounts } from '@/common/api/accounts'
import { setBadgeNumber } from '@/common/badge'
import type { LoginAnswer } from '@/common/session'
import { endStores, useStore } from '@/common/store'
import { removeFiles } from '@/kit/files'
import { log } from '@/kit/log'
import { restartAt } from '@/kit/pages'
import { endPush } from '@/kit/push'
import { storage } from '@/kit/storage'
import { forgetAccount } from './rememberedAccounts'

/** The system that the user works in: this app's own, or materials management. */
export type SourceFrom = 'subApp' | 'materialApp'

export const sourceFrom = () => storage.get<SourceFrom>('source_from') ?? 'subApp'

/** What belongs to the phone, besides its remembered accounts. All else is somebody's, and goes with them. */
const OF_PHONE = ['isAgreeuserPrivacy', 'tappedMessages', 'source_from', 'updateTime', 'cardProjectId', 'cardReceiveStatisticsSortType']

async function forgetUser() {
  storage.keepOnly(OF_PHONE)
  endStores()
  setBadgeNumber()
  await removeFiles().catch(error => log.warn('文件删除失败', error))
}

interface Credentials {
  phone: string
  password: string
  /** The address of the phone for messages. */
  clientid?: string
}

export function askLogin({ phone, password, clientid = '' }: Credentials) {
  return accounts.login({ mobile: phone, password, app_version: app_ver, clientid, source_from: sourceFrom() }) as Promise<LoginAnswer>
}

/** Tells whether an account has come to be, or its new password, when nobody has said so. */
export const canLogIn = async ({ phone, password }: Credentials) => (await askLogin({ phone, password })).status === 1000

/** Opens the session. Whoever signs in again finds everything as it was; somebody else finds nothing. */
export async function openSession(answer: LoginAnswer, phone: string) {
  const lastPhone = storage.get<string>('phone')
  if (lastPhone && lastPhone !== phone) await forgetUser()
  storage.set('phone', phone)
  useStore().login(answer)
  storage.set('menu', answer.data.app_menu)
  storage.set('othermenu', answer.data.AppSoftType)
}

const LOGIN_PAGE = '/pages/user/login/login'

/** The next one to hold the phone mustn't read what is sent to this user. */
const endMessages = () => endPush().catch(error => log.warn('推送注销失败', error))

async function leave(params?: { type: 1 }) {
  // First, or the login page would ask in the name of whoever has gone.
  useStore().logout()
  await endMessages()
  await restartAt(LOGIN_PAGE, params)
}

export const signOut = () => leave()

/** The login page offers the remembered accounts. */
export const switchAccount = () => leave({ type: 1 })

/** Nothing of a deleted account may stay on the phone. */
export async function dropAccount() {
  await forgetAccount(storage.get<string>('phone') ?? '')
  await forgetUser()
  await signOut()
}
