import { recordOf } from '@/common/answers'
import { api } from '@/common/api'
import { ownPost, storedUser } from '@/features/account/userRecord'
import type { WorkScheme } from './LeaveTimeCalculator'

/** The attendance scheme of the user, in the server's words. */
interface AttendanceScheme {
  worktype?: number | string
  hour?: number | string | null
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

/** The company or project for which the user asks. */
export interface Place {
  id: number | string
  name: string
}

export async function readPlace(): Promise<Place> {
  const { category, person_id } = ownPost()
  const { id, name } = recordOf(await api.projectEnterprise<Partial<Place>>({ category, person_id }))
  return { id: id ?? '', name: name ?? '' }
}

export const isOfProject = () => ownPost().category === 2

/** Who asks, as requests for a place name them. */
export const postAt = ({ id }: Place) => ({ ...ownPost(), project_id: isOfProject() ? Number(id) : undefined })
