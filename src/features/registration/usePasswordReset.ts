/*
 * Resets a forgotten password in two steps: `getCode` requests a code for the phone and starts a
 * pause of 60 seconds, then `submit` sends the form and renews the remembered password. `isReady`
 * tells whether the form is complete, but `submit` doesn't check it.
 */
import { computed, reactive } from 'vue'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { p } from '@/common/p'
import { saveAndOpen } from '@/common/saving'
import { once, wait } from '@/common/timing'
import { isCode, isMobile } from '@/components/form/rules'
import { renewPassword } from '@/features/account/rememberedAccounts'
import { restartAt, thisPage } from '@/kit/pages'
import { sendCredentials } from './sendCredentials'
import { useCodePause } from './useCodePause'

/** A new password for somebody who can't log in, with a code sent to their phone. */
export function usePasswordReset() {
  const model = reactive({ phone: '', code: '', password: '', rePassword: '' })
  const { canGetCode, codeTips, start } = useCodePause(() => 60)
  // A code holds once: after a lost answer it would be refused.
  const setPassword = sendCredentials(({ phone, code, password, rePassword }: typeof model) =>
    api.forgetpasspost({ mobile: phone, password, passwordnew: rePassword, code }))

  return {
    model,
    codeTips,
    isReady: computed(() =>
      isMobile(model.phone) && isCode(model.code) && model.password !== '' && model.rePassword === model.password),

    getCode: once(async () => {
      if (!isMobile(model.phone)) return p.t('请输入手机号')
      if (!canGetCode.value) return p.t('倒计时结束后再发送')
      const { isOnTop } = thisPage()
      await api.forgetCode({ mobile: model.phone })
      // Once the page is no longer on top, neither the message nor the pause follows.
      if (!isOnTop()) return
      await busy(wait(2000), '正在获取验证码')
      p.t('验证码已发送', 'success')
      start()
    }),

    submit() {
      // A copy, because `sendCredentials` may keep it after a lost answer. The reactive model
      // itself would change with later typing and always equal the next try.
      const given = { ...model }
      const send = async () => {
        // This may be the earlier submission instead of `given`, so the password to remember is
        // taken from the result.
        const { phone, password } = await setPassword(given)
        await renewPassword({ userId: phone, password })
      }
      return saveAndOpen(send, '修改密码成功', () => restartAt('/pages/user/login/login'), 500)
    },
  }
}
