import { settingsOf } from '@/common/answers'
import { api } from '@/common/api'
import { storedUser } from '@/features/account/userRecord'

/** 1 where the user's identity may end a leave early. */
export async function readDestroySupport(): Promise<0 | 1> {
  const { category = 0, org_identities_id = 0, project_id = 0 } = storedUser() ?? {}
  const place = { category, identities_id: org_identities_id, project_id: Number(category) === 2 ? project_id : 0 }
  return Number(settingsOf(await api.dayoffDestroySupport<{ support?: number | string }>(place)).support) === 1 ? 1 : 0
}

/** A leave that still lasts, or has yet to begin. */
export const canEndEarly = ({ status, EndDate = '' }: { status?: number | string; EndDate?: string }, now: string) =>
  Number(status) === 1 && EndDate > now
