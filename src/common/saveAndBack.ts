import { goBack, isOnTop, pageBelow } from '@/kit/pages'
import { busy } from './busy'
import { wait } from './timing'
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

/** True while the page that saves is still there; a call that never settles must not block the next page. */
let isSaving = () => false

/** Sends what a page has to save, once however often it is tapped, says so and leaves the page. */
export async function saveAndBack<T>({ op, params, toast, delay, flagBelow }: Saving<T>) {
  if (isSaving()) return
  const isStillHere = isSaving = isOnTop()
  const below = pageBelow()
  try {
    await busy(op(params))
    if (flagBelow && below) below.onShowRefresh = true
    // Masked: a form that has been sent mustn't be sent again.
    p.t(toast, 'success', delay, true)
    await wait(delay)
    // Whoever has gone back already must not lose another page.
    if (isStillHere()) await goBack()
  } finally {
    if (isSaving === isStillHere) isSaving = () => false
  }
}
