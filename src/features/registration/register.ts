import { api } from '@/common/api'
import { p } from '@/common/p'
import { addOnce, saveAndOpen } from '@/common/saving'
import { canLogIn } from '@/features/account/session'
import { openPage } from '@/kit/pages'

export const newRegistrant = () => ({ phone: '', name: '', password: '', rePassword: '', code: '', agreement: false })

const send = addOnce((registration: { phone: string; password: string }) => api.v2AppUserRegister(registration), canLogIn)

/** Sends a valid registration; kinds of registration differ only in what they say of the organisation. */
export function register(
  { rePassword, agreement, ...person }: ReturnType<typeof newRegistrant>, organisation: Record<string, unknown>,
) {
  if (!agreement) return p.t('请勾选协议')
  const registration = { ...person, password_confirmation: rePassword, ...organisation }
  return saveAndOpen(() => send(registration), '注册成功', () => openPage('/pages/user/login/login'), 500)
}
