import { location, type LocationOptions, type MapPoint } from './location'
import { isAllowed } from './permissions'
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

/** What a failure says: the server's text, or an error's; else `otherwise`. */
export const failText = (failure: unknown, otherwise: string) =>
  (typeof failure === 'string' ? failure : (failure as { message?: string } | undefined)?.message) || otherwise
