import type { Feature } from '../../feature'
import { archive } from './archive'
import { communications } from './communications'
import { labourContracts } from './labourContracts'

export default [archive, labourContracts, communications] satisfies Feature[]
