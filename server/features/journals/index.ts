/*
 * Lists the journal features; siteAreas stands before journals, whose seed looks up areas that
 * must already be in the state.
 */
import { dailyPoints } from './dailyPoints'
import { journalFiles } from './journalFiles'
import { journalReading } from './journalReading'
import { journalOverviews } from './journalOverviews'
import { journals } from './journals'
import { journalWriting } from './journalWriting'
import { reports } from './reports'
import { siteAreas } from './siteAreas'

export default [siteAreas, journals, journalFiles, journalWriting, journalReading, journalOverviews, dailyPoints, reports]
