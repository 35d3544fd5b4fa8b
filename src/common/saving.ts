import { askModal, showToast, tellDone, type OverlayText } from '@/kit/feedback'
import { thisPage, topRoute } from '@/kit/pages'
import { busy } from './busy'
import { wait } from './timing'

/** What each page is saving. */
const saving = new Map<unknown, Promise<unknown>>()

/** What the pages of a route have sent and the server hasn't answered yet. */
const underWay = new Map<string, Promise<unknown>>()
export const sentFrom = (route: string) => underWay.get(route)

/** What the forms of a page do before they are sent. */
const preparations = new Map<unknown, Set<() => Promise<unknown>>>()
export function beforeSending(page: unknown, prepare: () => Promise<unknown>) {
  const all = preparations.get(page) ?? new Set()
  preparations.set(page, all.add(prepare))
  return () => {
    all.delete(prepare)
    if (!all.size) preparations.delete(page)
  }
}

/** Sends what closes a page: its forms, as a rule. */
function sendForm<T>(send: () => Promise<T>, end: Parameters<typeof sendOnce<T>>[1]) {
  const prepare = preparations.get(thisPage().key)
  return sendOnce(prepare ? () => Promise.all([...prepare].map(one => one())).then(send) : send, end)
}

/**
 * However often it is tapped, a page sends what it has to save once. Afterwards the pages below load again, and so does
 * this one if it is still open: also after a failure, since perhaps only the answer was lost, or somebody was quicker.
 */
function sendOnce<T>(
  send: () => Promise<T>, end: (answer: T, page: ReturnType<typeof thisPage>) => Promise<unknown>, waiting?: OverlayText,
) {
  const page = thisPage()
  const route = topRoute()
  const run = async () => {
    try {
      const answering = busy(send, waiting).finally(page.hasSaved)
      const all = Promise.allSettled([underWay.get(route), answering]).then(() => {
        if (underWay.get(route) === all) underWay.delete(route)
      })
      underWay.set(route, all)
      const answer = await answering
      await end(answer, page)
      return answer
    } finally {
      page.isOutdated()
    }
  }
  const running = saving.get(page.key) as Promise<T> | undefined ?? run().finally(() => saving.delete(page.key))
  saving.set(page.key, running)
  return running
}

/** Deletes something. A failure counts only while it is still there: the answer may have been lost, or somebody was quicker. */
export async function deleteOnce<T>(deleting: Promise<T>, isThere: () => Promise<boolean>) {
  try {
    return await deleting
  } catch (reason) {
    if (await isThere()) throw reason
  }
}

/** What is said after a success, or how to read it from the server's answer. */
type Said<T> = string | ((answer: T) => string)
const textOf = <T>(said: Said<T>, answer: T) => (typeof said === 'string' ? said : said(answer))

/** Sends a change and stays on the page; says so where the page itself doesn't show it. */
export const save = <T>(send: () => Promise<T>, said?: Said<T>, waiting?: OverlayText) =>
  sendOnce(send, async answer => { if (said !== undefined) showToast(textOf(said, answer), { icon: 'success' }) }, waiting)

/** Says that something is saved before the page goes. Half a second is too short to read it: then it outlasts the page. */
async function sayAndWait(text: string, pause: number) {
  // Masked: a form that has been sent mustn't be sent again.
  showToast(text, { icon: 'success', duration: Math.max(pause, 1000), mask: true })
  await wait(pause)
}

/** Sends what a form holds and closes its page, also when another has been opened over it meanwhile. */
export const saveAndBack = <T>(send: () => Promise<T>, said?: Said<T>, pause = 1000, pages?: number) =>
  sendForm(send, async (answer, page) => {
    if (said !== undefined) await sayAndWait(textOf(said, answer), pause)
    await page.leave(pages)
  })

/** The same as `saveAndBack`, but goes on to another page, unless the user has gone elsewhere by then. */
export const saveAndOpen = <T>(send: () => Promise<T>, said: Said<T>, open: () => Promise<unknown>, pause = 1000) =>
  sendForm(send, async (answer, page) => {
    await sayAndWait(textOf(said, answer), pause)
    if (page.isOnTop()) await open()
  })

/** The same as `saveAndBack`, but the user is told in a question's place, and goes back from there. */
export const saveAndConfirm = <T>(send: () => Promise<T>, text: string) =>
  sendForm(send, async (_, page) => {
    await askModal({ text, cancelText: null })
    await page.leave()
  })

/** The same as `saveAndBack`, but the user reads what is done and closes it. */
export const saveAndFinish = <T>(send: () => Promise<T>, title?: string, closeText?: string, pages?: number) =>
  sendForm(send, async (_, page) => {
    // There is nothing left to go back from where the user has done so already.
    await tellDone(title, page.isOpen() ? closeText : undefined)
    await page.leave(pages)
  })
