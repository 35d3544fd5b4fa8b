import { randomInt } from 'node:crypto'
import type { Feature } from '../../feature'
import { Refusal } from '../../refusal'
import { TIME, type State } from '../../state'
import { unlock } from '../account/wrongTries'

declare module '../../state' {
  interface State { smsCodes: SmsCode[] }
}

type Purpose = 'registration' | 'password reset'

interface SmsCode {
  phone: string
  purpose: Purpose
  code: string
  sentAt: string
}

export const smsCodes: Feature = { tables: ['smsCodes'] }

const VALID_MINUTES = 10

/** Whoever runs the server reads the message in its log. */
export function sendSmsCode(state: State, phone: string, purpose: Purpose) {
  if (!/^1[3-9]\d{9}$/.test(phone)) throw new Refusal('手机号码不正确')
  const code = String(randomInt(100000, 1000000))
  state.smsCodes.push({ phone, purpose, code, sentAt: state.now().format(TIME) })
  console.info(`\n  SMS to ${phone}: ${code} (${purpose})\n`)
}

/** Uses a code up, unless what it is needed for is refused: then the same one serves for the next try. */
export function withSmsCode(state: State, phone: string, purpose: Purpose, code: string, act: () => void) {
  const last = state.smsCodes.filter(sms => sms.phone === phone && sms.purpose === purpose).at(-1)
  const sent = unlock(state, phone, 'code', last?.code === code && last, '验证码错误')
  if (state.now().diff(sent.sentAt, 'minute') >= VALID_MINUTES) throw new Refusal('验证码已过期，请重新获取')
  act()
  state.smsCodes = state.smsCodes.filter(sms => sms.phone !== phone)
}
