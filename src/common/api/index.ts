/*
 * Merges the groups of operations into one frozen object, so that callers reach them through a
 * single import. The groups are spread in order, so if two share a key, the later one silently
 * replaces the earlier. Freezing is shallow: it fixes the keys of api, not the functions behind
 * them.
 */
import { exportExcel } from '../exports'
import { acceptance } from './acceptance'
import { accounts } from './accounts'
import { approvals } from './approvals'
import { attendance } from './attendance'
import { buildings } from './buildings'
import { capital } from './capital'
import { cards } from './cards'
import { contracts } from './contracts'
import { devices } from './devices'
import { expenses } from './expenses'
import { files } from './files'
import { journals } from './journals'
import { leave } from './leave'
import { materials } from './materials'
import { members } from './members'
import { notices } from './notices'
import { operator } from './operator'
import { organisation } from './organisation'
import { projects } from './projects'
import { cellChoices, sheetReads, sheetSubmits } from './sheets'
import { siteEntry } from './siteEntry'
import { wages } from './wages'

export { callByName } from './byName'
/**
 * These groups are also spread into api. callByName accepts just the own keys of the record it is
 * given, so a smaller record narrows what a name can reach.
 */
export { cellChoices, sheetReads, sheetSubmits }

/** Every operation of the server by its name. The paths are the server's own words, misspellings included. */
export const api = Object.freeze({
  ...accounts,
  ...members,
  ...organisation,
  ...approvals,
  ...siteEntry,
  ...attendance,
  ...leave,
  ...projects,
  ...buildings,
  ...acceptance,
  ...sheetReads,
  ...sheetSubmits,
  ...cellChoices,
  ...journals,
  ...materials,
  ...devices,
  ...cards,
  ...capital,
  ...expenses,
  ...wages,
  ...notices,
  ...contracts,
  ...operator,
  ...files,
  exportExcel,
})
