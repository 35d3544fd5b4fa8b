import type { Feature } from '../../feature'
import { bonuses } from './bonuses'
import { colleagues } from './colleagues'
import { pays } from './pay'
import { payroll } from './payroll'

export default [colleagues, pays, payroll, bonuses] satisfies Feature[]
