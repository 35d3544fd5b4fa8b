import { canLogIn } from '@/features/account/session'
import { askModal } from '@/kit/feedback'
import { TransportError } from '@/kit/http'

interface Credentials {
  phone: string
  password: string
  /** Each try may take another one. */
  code: string
}

const isEqual = (one: Credentials, other: Credentials) => JSON.stringify({ ...one, code: '' }) === JSON.stringify({ ...other, code: '' })

/**
 * Sends what makes an account or its new password, and gives what holds now. After a lost answer only a login can tell
 * that. What was sent is remembered no longer than the page, since nobody stores a password.
 */
export function sendCredentials<Given extends Credentials>(send: (given: Given) => Promise<unknown>) {
  let lost: Given | undefined
  return async (given: Given): Promise<Credentials> => {
    if (lost?.phone === given.phone && await canLogIn(lost)) {
      if (!isEqual(lost, given)) {
        await askModal({ text: '上次提交已经成功，刚才的修改没有保存。请用上次填写的密码登录。', cancelText: null })
      }
      return lost
    }
    lost = undefined
    await send(given).catch((failure: unknown) => {
      if (failure instanceof TransportError) lost = given
      throw failure
    })
    return given
  }
}
