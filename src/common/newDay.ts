import { onShow, usePage } from '@/kit/pages'
import { today } from './format'

/** Phones keep the app open overnight: runs when its page shows on another day, and is told the one before. */
export function onNewDay(run: (before: string) => void) {
  let day = today()
  onShow(() => {
    const before = day
    day = today()
    if (day !== before) run(before)
  })
}

/**
 * A form about today begins anew on another day, unless somebody has `entered` anything: then it means what stands there.
 * Stands before `useDraft`, since what a draft brings back was entered, too.
 */
export function beginAnewDaily(entered: () => string[] = () => []) {
  const { beginAnew } = usePage()
  const begun = entered().join()
  onNewDay(() => { if (entered().join() === begun) beginAnew() })
}
