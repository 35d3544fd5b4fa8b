import { showToast } from '@/kit/feedback'
import { TransportError } from '@/kit/http'
import { PhoneError } from '@/kit/phoneError'
import { busy } from './busy'
import { location, type LocationOptions, type LocationResult, type MapPoint } from './location'
import { isAllowed } from './permissions'
import { NO_NETWORK } from './request'
import { withTimeout } from './timing'

interface Locating extends LocationOptions {
  /** What the position is for. */
  purpose: string
  /** How long the user waits, the question for permission included. */
  limit: number
  /** What is said when it takes longer, or the user doesn't allow it. */
  late: string
}

/** Where the phone is, in map coordinates. */
export function locate({ purpose, limit, late, ...options }: Locating): Promise<MapPoint> {
  const here = isAllowed(['ACCESS_FINE_LOCATION'], purpose)
    .then(mayLocate => (mayLocate ? location(options) : new Promise<never>(() => {})))
  return withTimeout(here, limit, late).then(({ latitude, longitude }) => ({ latitude, longitude }))
}

/** Where the phone is; nothing when the user doesn't allow it, or it can't be found, and has been told so. */
export async function findPhone(
  purpose: string, failed: string, options: LocationOptions = {},
): Promise<LocationResult | undefined> {
  if (!await isAllowed(['ACCESS_FINE_LOCATION'], purpose)) return undefined
  return busy(location({ isSilent: true, ...options })).catch((reason: unknown) => {
    showToast(failText(reason, failed), { duration: 2000 })
    return undefined
  })
}

/** Where the phone is, for signing in and out. */
export const findSigner = () => findPhone('签到、签退等记录地点', '获取定位失败，请检查系统定位是否开启或定位信号较弱')

/**
 * What a failure says: that the network is gone, the text of a server or an error; else `otherwise`, as when the phone
 * names its own failure.
 */
export function failText(failure: unknown, otherwise: string) {
  if (failure instanceof TransportError) return NO_NETWORK
  if (failure instanceof PhoneError) return otherwise
  const { message, info } = (failure ?? {}) as { message?: string; info?: string }
  return (typeof failure === 'string' ? failure : message || info) || otherwise
}

export const tellFailure = (failure: unknown, otherwise: string) => showToast(failText(failure, otherwise), { duration: 2500 })
