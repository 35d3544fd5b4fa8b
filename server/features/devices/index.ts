import type { Feature } from '../../feature'
import { deviceCosts } from './deviceCosts'

export default [deviceCosts] satisfies Feature[]
