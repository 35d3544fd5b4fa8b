import type { Feature } from '../../feature'
import { archive } from './archive'
import { labourContracts } from './labourContracts'

export default [archive, labourContracts] satisfies Feature[]
