import { app_ver } from '@/config'
import { api } from '@/common/api'
import { setBadgeNumber } from '@/common/badge'
import type { LoginAnswer } from '@/common/session'
import { useStore } from '@/common/store'
import { restartAt } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { forgetAccount } from './rememberedAccounts'
import { forgetUser } from './userRecord'

/** The system that the user works in: this app's own, or materials management. */
export type SourceFrom = 'subApp' | 'materialApp'

export const sourceFrom = () => storage.get<SourceFrom>('source_from') ?? 'subApp'

/** What was typed and never sent, and what leave one has left. */
const DRAFTS = ['leave_form', 'leaveType', 'cost_form', 'cost_last_billing_entity', 'notice_form', 'journal_draft', 'journal_last_submit']

export const dropDrafts = () => DRAFTS.forEach(storage.remove)

interface Credentials {
  phone: string
  password: string
  clientid: string
}

export function askLogin({ phone, password, clientid }: Credentials) {
  return api.login({ mobile: phone, password, app_version: app_ver, clientid, source_from: sourceFrom() }) as Promise<LoginAnswer>
}

/** Opens the session; a different person's drafts must not reach the new one. */
export function openSession(answer: LoginAnswer, phone: string) {
  const lastPhone = storage.get<string>('phone')
  if (lastPhone && lastPhone !== phone) {
    dropDrafts()
    // Until home has loaded, requests would name the former user's place and post.
    forgetUser()
  }
  useStore().login(answer)
  storage.set('menu', answer.data.app_menu)
  storage.set('othermenu', answer.data.AppSoftType)
}

const LOGIN_PAGE = '/pages/user/login/login'

export async function signOut() {
  useStore().logout()
  await restartAt(LOGIN_PAGE)
}

/** The login page offers the remembered accounts. */
export async function switchAccount() {
  await restartAt(LOGIN_PAGE, { type: 1 })
  useStore().logout()
}

/** Nothing of a deleted account may stay on the phone. */
export async function dropAccount() {
  await forgetAccount(storage.get<string>('phone') ?? '')
  dropDrafts()
  forgetUser()
  setBadgeNumber()
  await signOut()
}
