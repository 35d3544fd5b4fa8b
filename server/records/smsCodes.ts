import { randomInt } from 'node:crypto'
import { Refusal } from '../refusal'
import type { State } from '../state'
import { TIME } from './attendance'

type Purpose = 'registration' | 'password reset'

export interface SmsCode {
  phone: string
  purpose: Purpose
  code: string
  sentAt: string
}

const VALID_MINUTES = 10

/** Whoever runs the server reads the message in its log. */
export function sendSmsCode(state: State, phone: string, purpose: Purpose) {
  if (!/^1[3-9]\d{9}$/.test(phone)) throw new Refusal('手机号码不正确')
  const code = String(randomInt(100000, 1000000))
  state.smsCodes.push({ phone, purpose, code, sentAt: state.now().format(TIME) })
  console.info(`\n  SMS to ${phone}: ${code} (${purpose})\n`)
}

/** Uses a code up, unless what it is needed for is refused: then the same one serves for the next try. */
export function withSmsCode<T>(state: State, phone: string, purpose: Purpose, code: string, act: () => T) {
  const sent = state.smsCodes.filter(sms => sms.phone === phone && sms.purpose === purpose).at(-1)
  if (sent?.code !== code) throw new Refusal('验证码错误')
  if (state.now().diff(sent.sentAt, 'minute') >= VALID_MINUTES) throw new Refusal('验证码已过期，请重新获取')
  const result = act()
  state.smsCodes = state.smsCodes.filter(sms => sms.phone !== phone)
  return result
}
