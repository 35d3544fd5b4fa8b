import { askModal, showToast, tellDone, type OverlayText } from '@/kit/feedback'
import { thisPage } from '@/kit/pages'
import { busy } from './busy'
import { wait } from './timing'

/** What each page is saving. */
const saving = new Map<unknown, Promise<void>>()

/** However often it is tapped, a page sends what it has to save once; afterwards the pages below load again. */
function sendOnce<T>(
  send: () => Promise<T>, end: (answer: T, page: ReturnType<typeof thisPage>) => Promise<unknown>, waiting?: OverlayText,
) {
  const page = thisPage()
  const run = async () => {
    const answer = await busy(send(), waiting)
    page.hasSaved()
    await end(answer, page)
  }
  const running = saving.get(page.id) ?? run().finally(() => saving.delete(page.id))
  saving.set(page.id, running)
  return running
}

/** What is said after a success, or how to read it from the server's answer. */
type Said<T> = string | ((answer: T) => string)
const textOf = <T>(said: Said<T>, answer: T) => (typeof said === 'string' ? said : said(answer))

/** Sends a change and stays on the page; says so where the page itself doesn't show it. */
export const save = <T>(send: () => Promise<T>, said?: Said<T>, waiting?: OverlayText) =>
  sendOnce(send, async answer => { if (said !== undefined) showToast(textOf(said, answer), { icon: 'success' }) }, waiting)

/** Says that something is saved, and lets the user read it before the page goes. */
async function sayAndWait(text: string, pause: number) {
  // Masked: a form that has been sent mustn't be sent again.
  showToast(text, { icon: 'success', duration: pause, mask: true })
  await wait(pause)
}

/** Sends what a form holds and closes its page, also when another has been opened over it meanwhile. */
export const saveAndBack = <T>(send: () => Promise<T>, said: Said<T>, pause = 1000) =>
  sendOnce(send, async (answer, page) => {
    await sayAndWait(textOf(said, answer), pause)
    await page.leave()
  })

/** Asks first. The question stays, its buttons busy, until the server has agreed. */
export async function confirmAndBack<T>(question: string, send: () => Promise<T>, said: Said<T>, pause = 1000) {
  const page = thisPage()
  let answer: T
  if (!await askModal({ text: question, beforeConfirm: async () => { answer = await send() } })) return
  page.hasSaved()
  await sayAndWait(textOf(said, answer!), pause)
  await page.leave()
}

/** The same as `saveAndBack`, but goes on to another page, unless the user has gone elsewhere by then. */
export const saveAndOpen = <T>(send: () => Promise<T>, said: Said<T>, open: () => Promise<unknown>, pause = 1000) =>
  sendOnce(send, async (answer, page) => {
    await sayAndWait(textOf(said, answer), pause)
    if (page.isOnTop()) await open()
  })

/** The same as `saveAndBack`, but the user is told in a question's place, and goes back from there. */
export const saveAndConfirm = <T>(send: () => Promise<T>, text: string) =>
  sendOnce(send, async (_, page) => {
    await askModal({ text, cancelText: null })
    await page.leave()
  })

/** The same as `saveAndBack`, but the user reads what is done and closes it. */
export const saveAndFinish = <T>(send: () => Promise<T>, title?: string, closeText?: string, pages?: number) =>
  sendOnce(send, async (_, page) => {
    await tellDone(title, closeText)
    await page.leave(pages)
  })
