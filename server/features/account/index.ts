/*
 * Gathers the account features into one default-exported array; `satisfies` checks each entry
 * against `Feature` without widening the array's inferred type.
 */
import type { Feature } from '../../feature'
import { appInfo } from './appInfo'
import { blacklist } from './blacklist'
import { files } from './files'
import { login } from './login'
import { people } from './people'
import { professionalCategory } from './professionalCategory'
import { profile } from './profile'
import { wrongTries } from './wrongTries'

export default [people, wrongTries, login, files, appInfo, profile, professionalCategory, blacklist] satisfies Feature[]
