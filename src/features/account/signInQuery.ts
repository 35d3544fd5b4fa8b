import { settingsOf } from '@/common/answers'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { openPage } from '@/kit/pages'

/** Roles that look at their own sign-ins only. */
const OWN_ONLY = [2, 36]

/** Asks whose sign-ins the user may see. Gives what opens them: everybody's, or the user's own calendar. */
export function useSignInQuery(role: unknown) {
  let seesOthers = false
  void busy(api.getusertype<{ status?: number | string }>()).then(answer => { seesOthers = Number(settingsOf(answer).status) === 1 })

  return () => openPage(seesOthers && !OWN_ONLY.includes(Number(role)) ? '/pages/search/search' : '/pages/search/searchOne')
}
