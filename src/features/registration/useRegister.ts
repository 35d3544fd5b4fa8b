/*
 * Submits a registration from the person in `registrant` and whatever `payload` adds, then opens
 * the login page. The agreement is checked before anything is sent.
 */
import type { Ref } from 'vue'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { once, wait } from '@/common/timing'
import { p } from '@/common/p'
import { openPage, thisPage } from '@/kit/pages'

/** The person who registers. */
export interface Registrant {
  phone: string
  name: string
  password: string
  rePassword: string
  code: string
  agreement: boolean
}

export const newRegistrant = (): Registrant => ({ phone: '', name: '', password: '', rePassword: '', code: '', agreement: false })

/** Sends a valid registration; kinds of registration differ only in what they add to the person. */
export function useRegister(registrant: Ref<Registrant>, payload: () => Record<string, unknown>) {
  return once(async () => {
    const { phone, name, password, rePassword, code, agreement } = registrant.value
    if (!agreement) return p.t('请勾选协议')
    // Taken before the request, so that the last step concerns the page that submitted.
    const { isOnTop } = thisPage()
    // `payload()` is called only now and spread last: it gives current values, and its keys would
    // replace equal ones of the person.
    await busy(api.v2AppUserRegister({ phone, name, password, password_confirmation: rePassword, code, ...payload() }))
    p.t('注册成功')
    await wait(500)
    if (isOnTop()) await openPage('/pages/user/login/login')
  })
}
