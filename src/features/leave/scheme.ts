import type { Numeric } from '@/common/answers'
import { storedUser } from '@/features/account/userRecord'
import type { WorkScheme } from './LeaveTimeCalculator'

/** The attendance scheme of the user, in the server's words. */
interface AttendanceScheme {
  worktype?: Numeric
  hour?: Numeric | null
  /** Weekdays, 1 Monday to 7 Sunday. */
  days?: string | null
  starttime?: string
  endtime?: string
  reststarttime?: string
  restendtime?: string
}

const timeOf = (text?: string) => text?.slice(0, 5) ?? ''

/** How the user works. Whoever has no scheme works eight hours on weekdays, whenever they like. */
export function ownScheme() {
  const scheme = (storedUser()?.attendance ?? {}) as AttendanceScheme
  const [workStartTime, workEndTime] = [timeOf(scheme.starttime), timeOf(scheme.endtime)]
  return {
    workStartTime,
    workEndTime,
    restStartTime: timeOf(scheme.reststarttime),
    restEndTime: timeOf(scheme.restendtime),
    workSystem: Number(scheme.hour) || 8,
    workdays: scheme.days ? String(scheme.days).split(',').map(Number) : [1, 2, 3, 4, 5],
    isFreeShift: Number(scheme.worktype) === 1 || !workStartTime || !workEndTime || workStartTime === workEndTime,
  } satisfies WorkScheme
}
