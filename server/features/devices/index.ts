import type { Feature } from '../../feature'
import { deviceContracts } from './deviceContracts'
import { deviceCosts } from './deviceCosts'
import { devices } from './devices'
import { deviceWork } from './deviceWork'
import { output } from './output'
import { periodicReports } from './periodicReports'

export default [devices, deviceWork, output, deviceContracts, deviceCosts, periodicReports] satisfies Feature[]
