import type { Feature } from '../../feature'
import { attendance } from './attendance'
import { corrections } from './corrections'
import { ownSignIn } from './ownSignIn'
import { signInPlaces } from './signInPlaces'

export default [signInPlaces, attendance, ownSignIn, corrections] satisfies Feature[]
