import { onShow } from '@/kit/pages'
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
