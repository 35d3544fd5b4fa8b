import { askModal, chooseAction } from '@/kit/feedback'
import { TransportError } from '@/kit/http'
import { thisPage } from '@/kit/pages'
import type { Id } from './answers'
import { copy } from './format'

/** What a form has sent, or is about to send. */
interface Try {
  /** What makes it, so that it's found again when the app has been closed meanwhile. */
  kind: string
  /** The user's newest record before it was sent. Whatever is older is another one. */
  newest: number
  /** While nobody knows what has become of it. */
  sent?: object
  /** It has arrived, and something of it may have been corrected since. */
  row?: object
}
export type Tries = Record<string, Try>

/** The tries of one form. With a draft they last as long as that. */
interface Form {
  tries: Tries
  /** Where a record stood before the form was filled in, by what it's about. */
  baselines: Record<string, Partial<Pick<Try, 'newest'>>>
  keep?: () => void
  drop?: () => void
}

const forms = new Map<number | undefined, Form>()
function formOn(page?: number) {
  const form = forms.get(page) ?? { tries: {}, baselines: {} }
  forms.set(page, form)
  return form
}

/** The tries of a page's form are kept together with its draft, and go with it. */
export const keepTries = (page: number, { tries = {}, ...draft }: Partial<Form>) => Object.assign(formOn(page), { tries, ...draft })
/** Those of which nobody knows what has become; nothing where there are none. */
export function openTries(page: number) {
  const open = Object.entries(formOn(page).tries).filter(([, { sent }]) => sent)
  return open.length ? Object.fromEntries(open) : undefined
}

type Row = { id: Id } | { ID: Id }
const numberOf = (row: Row) => Number('id' in row ? row.id : row.ID)
const isEqual = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

interface NewRecord<Given extends unknown[], Sent extends object, Answer, Found extends Row> {
  /** What the server is told. Whatever differs from tap to tap, such as the time, is left to `send`. */
  toSend: (...given: Given) => Sent | Promise<Sent>
  send: (sent: Sent) => Promise<Answer>
  /**
   * Whose or which record it is, where one page makes them for several. A correction never changes it. Without a `list`
   * the user reads it in a question.
   */
  about?: (sent: Sent) => string | undefined
  /** The user's own records of this kind, the newest among them. Left out where nothing can tell what has arrived. */
  list?: (sent: Sent) => Promise<Found[]>
  /** There is one at most, and none before it is sent: `list` is asked only after a lost answer. */
  isOnly?: true
  /** Whether a record holds what was sent, as far as the server gives it back unchanged. */
  isSame?: (row: Found, sent: Sent) => boolean | Promise<boolean>
  /** Sends a correction of what has arrived. Left out where the server takes none. */
  change?: (row: Found, sent: Sent) => Promise<Answer>
  /** What its page would have done next, for a record that turns out to have arrived only when its form is opened anew. */
  complete?: (row: Found) => unknown
  /** Shows what has arrived to somebody who can't correct it here. */
  open?: (row: Found, sent: Sent) => unknown
}

const finders = new Map<string, (last: Try) => Promise<Row | undefined>>()

/** Whether all that a draft has sent has arrived. */
export async function haveArrived(tries: Tries) {
  const found = await Promise.all(Object.values(tries).map(last => !last.row && finders.get(last.kind)?.(last)))
  return found.every(Boolean)
}

/**
 * Sends what makes a new record, and never makes it twice. An answer may get lost, and the user taps again: perhaps
 * at once, perhaps after a correction, perhaps days later. Then only a record that has come since and holds what was sent
 * counts as arrived. Any other form, page or record has nothing to do with it.
 *
 *     export const sendNotice = addOnce('通知', {
 *       toSend: (form: NoticeForm) => ({ title: form.title, content: form.content }),
 *       send: api.noticeAddPost,
 *       list: listOwnNotices,
 *       isSame: (notice, sent) => notice.title === sent.title && notice.content === sent.content,
 *       change: ({ id }, sent) => api.noticeAddPost({ ...sent, id }),
 *     })
 */
export function addOnce<Given extends unknown[], Sent extends object, Answer, Found extends Row = never>(
  kind: string,
  { toSend, send, about, list, isOnly, isSame = () => true, change, complete, open }: NewRecord<Given, Sent, Answer, Found>,
) {
  const nameOf = (sent: Sent) => [kind, about?.(sent)].filter(Boolean).join('：')
  const findNewest = async (sent: Sent) => (isOnly ? 0 : Math.max(0, ...(await list?.(sent) ?? []).map(numberOf)))

  async function find({ newest, sent }: Try) {
    for (const row of await list?.(sent as Sent) ?? []) {
      if (numberOf(row) > newest && await isSame(row, sent as Sent)) return row
    }
  }
  finders.set(kind, async last => {
    const row = await find(last)
    if (row) await complete?.(row)
    return row
  })

  async function add(...given: Given): Promise<Answer | Found> {
    const page = thisPage()
    const form = formOn(page.id)
    const sent = await toSend(...given)
    const name = nameOf(sent)
    const note = (now?: Try) => {
      if (now) form.tries[name] = now
      else delete form.tries[name]
      form.keep?.()
    }

    /** It has arrived as it was sent first, and the form holds something else by now. */
    async function correct(row: Found, first: Sent) {
      const stands = { title: `${kind}已提交`, text: '上次提交已经成功，刚才的修改没有保存。' }
      const giveUp = async () => {
        note()
        form.drop?.()
        await page.leave()
        await open?.(row, first)
      }
      if (!change) {
        await askModal({ ...stands, confirmText: open ? '查看' : '知道了', cancelText: null })
        await giveUp()
        throw new Error('It stands as it was sent first')
      }
      note({ kind, newest: numberOf(row), sent: copy(sent), row })
      try {
        const answer = await change(row, sent)
        note()
        return answer
      } catch (failure) {
        // Perhaps it has been decided by now, and no correction will ever be taken.
        const isRefused = !(failure instanceof TransportError) && page.isOpen()
        if (isRefused && await askModal({ ...stands, confirmText: '放弃修改', cancelText: '继续修改' })) await giveUp()
        throw failure
      }
    }

    let last = form.tries[name]
    if (last?.sent) {
      const row = (last.row ?? await find(last)) as Found | undefined
      const isUnchanged = isEqual(last.sent, sent)
      if (!row) {
        if (!list) await askWhetherArrived(name)
      } else if (isUnchanged && !last.row) {
        note()
        return row
      } else if (isUnchanged || !change || isOnly || await isCorrection(kind)) return correct(row, last.sent as Sent)
      else last = { kind, newest: numberOf(row) }
    }

    // What hasn't come by now may hang since the phone had no reception.
    const newest = last?.newest ?? form.baselines[name]?.newest ?? await findNewest(sent)
    delete form.baselines[name]
    // The form goes on changing what it holds.
    note({ kind, newest, sent: copy(sent) })
    try {
      const answer = await send(sent)
      note()
      return answer
    } catch (failure) {
      // What was refused isn't there.
      if (!(failure instanceof TransportError)) note({ kind, newest })
      throw failure
    }
  }

  /** Spares the user a wait when the form is sent: told what `list` has to know, it looks while the form is filled in. */
  add.lookAhead = (sent: Partial<Sent> = {}) => {
    const baseline: Partial<Try> = formOn(thisPage().id).baselines[nameOf(sent as Sent)] = {}
    findNewest(sent as Sent).then(newest => { baseline.newest = newest }, () => {})
  }
  return add
}

/** Whoever has seen the first one in a list may be writing the next one by now. Leaving the sheet ends the sending as a failure does. */
const isCorrection = async (kind: string) =>
  await chooseAction(['修改上次提交的', '另外提交一份'], { title: `上次的${kind}已提交成功，现在的内容与它不同` }) === 0

/** Cancelling does so too. */
async function askWhetherArrived(name: string) {
  const text = '上次提交没有收到结果，可能已经成功。确定要再提交一次吗？'
  if (!await askModal({ title: name, text, confirmText: '再次提交' })) throw new Error('The user sends it no second time')
}
