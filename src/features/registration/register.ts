/*
 * Turns a filled-in form and the facts about an organisation into one request, and hands over the
 * login page as what to open afterwards.
 */
import { api } from '@/common/api'
import { p } from '@/common/p'
import { saveAndOpen } from '@/common/saving'
import { openPage } from '@/kit/pages'
import { sendCredentials } from './sendCredentials'

export const newRegistrant = () => ({ phone: '', name: '', password: '', rePassword: '', code: '', agreement: false })

/** Sends a valid registration; kinds of registration differ only in what they say of the organisation. */
export function useRegistration() {
  // Made once for each `useRegistration()` call: it remembers a submission whose answer was lost,
  // which a new sender for each submit would forget.
  const send = sendCredentials(api.v2AppUserRegister)
  return ({ rePassword, agreement, ...person }: ReturnType<typeof newRegistrant>, organisation: Record<string, unknown>) => {
    if (!agreement) return p.t('请勾选协议')
    const registration = { ...person, password_confirmation: rePassword, ...organisation }
    return saveAndOpen(() => send(registration), '注册成功', () => openPage('/pages/user/login/login'), 500)
  }
}
