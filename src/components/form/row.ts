import type { FieldRule } from 'vant'
import { requiredRule } from './FormRuleHelpers'

/** What the rows of a form have in common. */
export interface RowProps {
  label: string
  required?: boolean
  /** Stands in the empty field, and says what is missing. */
  hint?: string
  /** In place of the rule that `required` brings. */
  rules?: FieldRule[]
}

/** What the field of a row is given. The row says its label once; what the field asks for follows from it. */
export function fieldOf({ label, required, hint, rules }: RowProps, verb: '请输入' | '请选择' | '请上传') {
  const placeholder = hint ?? verb + label
  return { label, required, placeholder, rules: rules ?? (required ? requiredRule(placeholder) : []) }
}
