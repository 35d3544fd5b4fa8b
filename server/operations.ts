import { accounts } from './operations/accounts'
import { attendance } from './operations/attendance'
import { contacts } from './operations/contacts'
import { files } from './operations/files'
import { home } from './operations/home'
import { identities } from './operations/identities'

/**
 * Everything that the server answers under `/api/`. A feature lists its operations in a file of `operations/`; what it
 * keeps gets a type in `records/`, a table in `state.ts` and a part in the story that `seed.ts` tells.
 */
export const operations = [
  ...accounts,
  ...identities,
  ...home,
  ...attendance,
  ...files,
  ...contacts,
]
