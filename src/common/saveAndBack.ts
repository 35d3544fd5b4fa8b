import { hideOverlay } from '@/kit/feedback'
import { goBack, isOnTop, pageBelow } from '@/kit/pages'
import { once, wait } from './once'
import { p } from './p'

interface Saving<T> {
  op: (params: T) => Promise<unknown>
  params: T
  toast: string
  /** How long the toast may be read before the page closes. */
  delay: number
  /** Has the page below load again when it is shown. */
  flagBelow?: boolean
}

/** Sends what a page has to save, once however often it is tapped, says so and leaves the page. */
export const saveAndBack = once(async <T>({ op, params, toast, delay, flagBelow }: Saving<T>) => {
  const isStillHere = isOnTop()
  p.l()
  await op(params)
  hideOverlay()
  if (flagBelow) Object.assign(pageBelow() ?? {}, { onShowRefresh: true })
  p.t(toast, 'success')
  await wait(delay)
  // Whoever has gone back already must not lose another page.
  if (isStillHere()) await goBack()
}) as <T>(saving: Saving<T>) => Promise<void>
