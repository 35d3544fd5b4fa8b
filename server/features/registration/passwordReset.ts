/*
 * Lets somebody who has forgotten their password set a new one with a code sent to their phone.
 * Both operations first look up the account by its number and refuse an unknown one. The change
 * runs as a callback of withSmsCode, after the code has been accepted.
 */
import { publicPost, type Feature } from '../../feature'
import { Refusal } from '../../refusal'
import type { State } from '../../state'
import { endSessions, hashPassword } from '../account/login'
import { userByPhone } from '../account/people'
import { sendSmsCode, withSmsCode } from './smsCodes'

export const passwordReset: Feature = {
  operations: [
    publicPost('user/forgetcode', ({ state, params }) => {
      const { phone } = ownerOf(state, params.text('mobile'))
      sendSmsCode(state, phone, 'password reset')
    }),

    publicPost('user/forgetpasspost', ({ state, params }) => {
      const user = ownerOf(state, params.text('mobile'))
      const password = params.text('password')
      // Compared before the code is looked at, so a typing mistake costs neither the code nor a
      // try.
      if (password !== params.text('passwordnew')) throw new Refusal('两次输入的密码不一致')
      withSmsCode(state, user.phone, 'password reset', params.text('code'), () => {
        user.password = hashPassword(password)
        // Whoever has found the phone must not go on with it.
        endSessions(state, user)
      })
    }),
  ],
}

function ownerOf(state: State, phone: string) {
  const user = userByPhone(state, phone)
  if (!user) throw new Refusal('该手机号还没有注册')
  return user
}
