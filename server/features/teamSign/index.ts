import type { Feature } from '../../feature'
import { signInReports } from './signInReports'
import { teamAttendance } from './teamAttendance'
import { teamSignIn } from './teamSignIn'

export default [teamSignIn, teamAttendance, signInReports] satisfies Feature[]
