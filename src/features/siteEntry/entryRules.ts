/*
 * Builds the rules that check a worker's entries, joining required fields with format checks that
 * run when a field is left.
 */
import type { FieldRule } from 'vant'
import { requiredRule } from '@/components/form/FormRuleHelpers'
import { isMobile } from '@/components/form/rules'
import { isSalaryOverMax, isWage, type SiteCode } from './siteCode'

export const OVER_MAX = '日薪超过最大值，请调整'

/** Cards of the first generation have 15 digits. */
export const isCardNumber = (text: string) => /^(\d{15}|\d{17}[\dXx])$/.test(text)

const whenLeft = (validator: (text: string) => boolean, message: string): FieldRule => ({ validator, message, trigger: 'onBlur' })

/**
 * The wage rules hold on to the `code` given here, so another code needs new rules. A wage that
 * can't be edited skips the format check.
 */
export const entryRules = (code: SiteCode) => ({
  name: requiredRule('请输入姓名'),
  phone: [...requiredRule('请输入手机号'), whenLeft(isMobile, '手机号格式不正确')],
  idNumber: [...requiredRule('请输入身份证号'), whenLeft(isCardNumber, '身份证号格式不正确')],
  address: requiredRule('请输入现住址'),
  leader: requiredRule('缺少负责人信息'),
  salary: [
    ...requiredRule('请输入日薪'),
    { validator: (salary: string) => !code.wageEditable || isWage(salary), message: '日薪格式不正确' },
    { validator: (salary: string) => !isSalaryOverMax(code, salary), message: OVER_MAX },
  ],
  jobType: requiredRule('请选择工种'),
  bankCardNo: requiredRule('请输入银行卡号'),
  bankName: requiredRule('请输入开户银行'),
  bankAccountName: requiredRule('请输入开户名称'),
})
