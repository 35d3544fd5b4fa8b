import type { Feature } from '../../feature'
import { applications } from './applications'
import { purchases } from './purchases'
import { receiving } from './receiving'
import { stock } from './stock'
import { suppliers } from './suppliers'

export default [stock, suppliers, applications, receiving, purchases] satisfies Feature[]
