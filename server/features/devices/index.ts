import type { Feature } from '../../feature'
import { deviceCosts } from './deviceCosts'
import { devices } from './devices'
import { deviceWork } from './deviceWork'
import { output } from './output'

export default [devices, deviceWork, output, deviceCosts] satisfies Feature[]
