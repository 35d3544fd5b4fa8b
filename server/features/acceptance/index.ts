import type { Feature } from '../../feature'
import { acceptedParts } from './acceptedParts'
import { archivedBuildings } from './archivedBuildings'
import { processDocuments } from './processes'
import { progress } from './progress'

export default [processDocuments, archivedBuildings, acceptedParts, progress] satisfies Feature[]
