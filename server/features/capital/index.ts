import type { Feature } from '../../feature'
import { capitals } from './capitals'
import { projectCosts } from './costs'
import { ledgers } from './ledgers'

export default [projectCosts, capitals, ledgers] satisfies Feature[]
