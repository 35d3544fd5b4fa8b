import { settingsOf, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { openPage } from '@/kit/pages'

/** Roles that look at their own sign-ins only. */
const OWN_ONLY = [2, 36]

/** Asks whose sign-ins the user may see. Gives what opens them: everybody's, or the user's own calendar. */
export function useSignInQuery(role: unknown) {
  let seesOthers = OWN_ONLY.includes(Number(role)) ? false : undefined
  async function look() {
    seesOthers = Number(settingsOf(await busy(api.getusertype<{ status?: Numeric }>())).status) === 1
  }
  if (seesOthers === undefined) void look()

  return async () => {
    // It may have got lost; nobody sees less for that.
    if (seesOthers === undefined) await look()
    return openPage(seesOthers ? '/pages/search/search' : '/pages/search/searchOne')
  }
}
