import { accounts } from './operations/accounts'
import { attendance } from './operations/attendance'
import { blacklist } from './operations/blacklist'
import { businessCodes } from './operations/businessCodes'
import { contacts } from './operations/contacts'
import { feedback } from './operations/feedback'
import { files } from './operations/files'
import { home } from './operations/home'
import { identities } from './operations/identities'
import { passwordReset } from './operations/passwordReset'
import { professionalCategory } from './operations/professionalCategory'
import { registration } from './operations/registration'
import { teamSignIn } from './operations/teamSignIn'
import { workplaces } from './operations/workplaces'

/**
 * Everything that the server answers under `/api/`. A feature lists its operations in a file of `operations/`; what it
 * keeps gets a type in `records/`, a table in `state.ts` and a part in the story that `seed.ts` tells.
 */
export const operations = [
  ...accounts,
  ...passwordReset,
  ...workplaces,
  ...registration,
  ...identities,
  ...professionalCategory,
  ...blacklist,
  ...feedback,
  ...home,
  ...attendance,
  ...teamSignIn,
  ...businessCodes,
  ...files,
  ...contacts,
]
