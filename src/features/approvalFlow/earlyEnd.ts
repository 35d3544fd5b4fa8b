import { isSet, settingsOf, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { ownPlace } from '@/features/account/userRecord'
import { isAgreed } from './requestStatus'

/** 1 where the user's identity may end a leave early. */
export async function readDestroySupport(): Promise<0 | 1> {
  const { category, identities_id, project_id = 0 } = ownPlace()
  const answer = await api.dayoffDestroySupport<{ support?: Numeric }>({ category, identities_id, project_id })
  return isSet(settingsOf(answer).support) ? 1 : 0
}

/** A leave that still lasts, or has yet to begin. */
export const canEndEarly = (leave: { status?: Numeric; EndDate?: string }, now: string) =>
  isAgreed(leave) && (leave.EndDate ?? '') > now
