/*
 * Gathers the acceptance features into one array, the default export.
 */
import type { Feature } from '../../feature'
import { acceptedParts } from './acceptedParts'
import { archivedBuildings } from './archivedBuildings'
import { archives } from './archives'
import { filings } from './filings'
import { processDocuments } from './processes'
import { progress } from './progress'
import { situation } from './situation'
import { typedBuildings } from './typedBuildings'

/**
 * Here satisfies checks the entries against Feature while the array keeps its own inferred type.
 */
export default [
  processDocuments, archivedBuildings, filings, acceptedParts, progress, archives, situation, typedBuildings,
] satisfies Feature[]
