import type { Feature } from '../../feature'
import { applications } from './applications'
import { receiving } from './receiving'
import { stock } from './stock'

export default [stock, applications, receiving] satisfies Feature[]
