import type { Feature } from '../../feature'
import { expenses } from './expenses'
import { expenseKinds } from './kinds'
import { loans } from './loans'
import { payouts } from './payouts'

export default [expenseKinds, expenses, loans, payouts] satisfies Feature[]
