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

/** A form about today begins anew on another day, unless somebody has written why: then it means the day on which they did. */
export function beginAnewDaily(isWritten: () => unknown = () => false) {
  const { beginAnew } = usePage()
  onNewDay(() => { if (!isWritten()) beginAnew() })
}
