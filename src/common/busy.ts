import { showOverlay, type OverlayText } from '@/kit/feedback'

/** The loading overlay stands while the work lasts, however it ends. */
export async function busy<T>(work: Promise<T>, text?: OverlayText): Promise<T> {
  const done = showOverlay(text)
  try {
    return await work
  } finally {
    done()
  }
}
