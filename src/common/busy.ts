import { showOverlay, type OverlayText } from '@/kit/feedback'

/**
 * The loading overlay stands while the work lasts, however it ends. Work that may ask the user something is given as a
 * function: the overlay makes way only for what comes up after it.
 */
export async function busy<T>(work: Promise<T> | (() => Promise<T>), text?: OverlayText): Promise<T> {
  const done = showOverlay(text)
  try {
    return await (typeof work === 'function' ? work() : work)
  } finally {
    done()
  }
}
