import type { FieldRule } from 'vant'
import { requiredRule } from './FormRuleHelpers'

/** The one test of a mobile number for login, password reset and every registration. */
export const isMobile = (text: string) => /^1[3-9]\d{9}$/.test(text)

/** What is left of a text that may only hold digits. */
export const digitsIn = (text: string) => text.replace(/\D/g, '')

/** For a field that formats its text as soon as it shows: what is stored already stays as it is until somebody types. */
export const digitsTyped = (stored?: string | null) => (text: string) => (text === stored ? text : digitsIn(text))

/** A mobile number may be pasted with blanks and a country code. Where that is typed, it goes with the last digit. */
export function mobileText(text: string) {
  const digits = digitsIn(text).replace(/^86(?=1\d{10})/, '')
  return digits.slice(0, digits.startsWith('86') ? 13 : 11)
}

export const isCode = (text: string) => /^\d{1,20}$/.test(text)

/** A pasted ID number may hold blanks. */
export const idNumberText = (text: string) => text.replace(/\s/g, '').slice(0, 18)

/** The form of a resident's ID number; neither calendar nor check digit are tested. */
export const isIdNumber = (text: string) =>
  /^[1-9]\d{5}(18|19|2\d|3\d)\d{2}(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/.test(text)

export const mobileRules: FieldRule[] = [...requiredRule('请输入手机号'), { validator: isMobile, message: '手机号码不正确', trigger: 'onBlur' }]
export const idNumberRules: FieldRule[] = [
  ...requiredRule('请输入身份证号'), { validator: isIdNumber, message: '身份证号不正确', trigger: 'onBlur' },
]
export const passwordRules = requiredRule('请输入密码')
export const codeRules: FieldRule[] = [...requiredRule('请输入验证码'), { validator: isCode, message: '验证码只能为数字' }]
