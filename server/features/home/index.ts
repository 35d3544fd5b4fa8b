/*
 * Gathers the home features into one list, identities before home.
 */
import type { Feature } from '../../feature'
import { home } from './home'
import { identities } from './identities'

export default [identities, home] satisfies Feature[]
