import { hasInjectionContext } from 'vue'
import { askModal, chooseAction, showToast } from '@/kit/feedback'
import { TransportError } from '@/kit/http'
import { networkType } from '@/kit/network'
import { thisPage, usePage } from '@/kit/pages'
import type { Id, PageQuery } from './answers'
import { attempts, type Attempt } from './attempts'
import { copy, removeKeysFromObject } from './format'
import { holds, likeness, marksOf } from './likeness'
import { m } from './m'
import { glance, NO_NETWORK, quietly } from './request'

/** What is known of the form on a page. */
interface Form {
  /** What finds its attempts again: the name of its draft. */
  place?: string
  /** What it makes. A category that is added on the way has nothing to do with it. */
  kind?: string
  draft?: () => object | undefined
  /** Takes out what has been made of it. */
  end?: (made: object[]) => void
  /** It stays open once it is sent. */
  goesOn?: boolean
  /** The newest records of each name, looked up while the form is filled in. */
  seen: Record<string, { rows?: object[]; looking?: Promise<object[]> }>
}

const forms = new WeakMap<object, Form>()
/** What is sent before any page is open shares one. */
function formOn(page: object = forms) {
  const form = forms.get(page) ?? { seen: {} }
  forms.set(page, form)
  return form
}

/** The draft of a page's form goes once its record has been made, and remembers what has been sent of it. */
export const followDraft = (page: object, form: Omit<Form, 'seen'>) => Object.assign(formOn(page), form)

/** What a form makes, for its draft. */
export interface Making {
  kind: string
  /** Nothing where nobody can tell. */
  hasArrived: (attempt: Attempt) => Promise<boolean | undefined>
}

type Rows<Found> = readonly Found[] | { rows: readonly Found[]; count?: number }

interface NewRecord<Given extends unknown[], Sent extends object, Answer, Found extends object> {
  /** What the server is told. Whatever differs from tap to tap, such as the time, is left to `send`. */
  toSend: (...given: Given) => Sent | Promise<Sent>
  send: (sent: Sent) => Promise<Answer>
  /** Whose or which record it is, where one page makes them for several. The user reads it in a question. */
  about?: (sent: Sent) => string | undefined
  /** What tells them apart besides, such as the id of what it belongs to, which says nothing to a user. */
  under?: (sent: Sent) => Id | undefined
  /** Lists the records of this kind, the newest among them, as for a `PagedList`; none whose numbers run apart from theirs. */
  list?: (sent: Sent, page: PageQuery) => Promise<Rows<Found>>
  /** Where others' records stand there, too, or some that no longer count: which of them may be what was sent. */
  counts?: (row: Found, sent: Sent) => boolean
  /** What the list calls otherwise than `sent` does, or only the record itself tells. Nothing where it is another one. */
  asSent?: (row: Found, sent: Sent) => Partial<Sent> | Promise<Partial<Sent> | undefined>
  /** All the same the list shows enough: nobody makes two at once that differ in the rest alone. Else the user is asked. */
  showsEnough?: true
  /** What is said of one that may be what was sent, where the list doesn't tell which it is. */
  doubt?: string
  /** The server takes an equal one only once: whatever holds it has arrived. */
  isUnique?: true
  /** What the form fills in by itself, such as the weather: a change of that alone is no correction to ask about. */
  filledIn?: readonly (keyof Sent)[]
  /** There is one at most, and none before it is sent. */
  isOnly?: true
  /** What the server says to a success, for a record that turns out to have arrived. */
  said?: string
  /** Sends a correction of what has arrived. Left out where the server takes none. */
  change?: (row: Found, sent: Sent) => Promise<Answer>
  /** What its page would have done next, for a record that turns out to have arrived only when its form is opened anew. */
  complete?: (row: Found) => unknown
  /** Shows what has arrived to somebody who can't correct it here. */
  open?: (row: Found, sent: Sent) => unknown
}

const PAGE_SIZE = 50
/** Nobody has made so many since. */
const MOST_PAGES = 4
/** Of those that may have to be read one by one, where nobody knows which are new. */
const LATEST = 10
/** Whoever has tapped twice waits no longer for a list. */
const LIST_TIMEOUT = 15_000

const numberOf = (row: { id?: unknown; ID?: unknown }) => Number(row.id ?? row.ID)
const isEqual = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)
const isLost = (failure: unknown) => failure instanceof TransportError

const correction = { name: '修改上次提交的', note: '只留一份，按现在写的' }
const another = { name: '另外提交一份', note: '两份都算' }
const same = { name: '就是上次提交的', note: '不再提交' }
const first = { name: '保留上次提交的', note: '现在写的不算' }

/**
 * Sends what makes a new record, and never makes it twice. An answer may get lost, and the user taps again: perhaps
 * at once, perhaps after a correction, perhaps days later. Only then is its list asked. A record that has come since and
 * holds all that was sent has arrived; where none holds it, it is sent again; where nothing can tell, the user is asked.
 *
 *     export const sendNotice = addOnce('通知', {
 *       toSend: (form: NoticeForm) => ({ title: form.title, content: form.content }),
 *       send: api.noticeAddPost,
 *       list: (_, page) => listOwnNotices(page),
 *       change: ({ id }, sent) => api.noticeAddPost({ ...sent, id }),
 *     })
 */
export function addOnce<Given extends unknown[], Sent extends object, Answer, Found extends object = never>(
  kind: string,
  {
    toSend, send, about, under, list, counts, asSent, showsEnough, doubt, isUnique, filledIn = [], isOnly, said = '提交成功', change,
    complete, open,
  }: NewRecord<Given, Sent, Answer, Found>,
) {
  type Arrived = Found & { message: string }
  const titleOf = (sent: Sent) => [kind, about?.(sent)].filter(Boolean).join('：')
  const nameOf = (sent: Sent) => [titleOf(sent), under?.(sent)].join()
  /** Tells which record may be the one that was sent. */
  function textOf(row: Found) {
    const marks = marksOf(row).join('，')
    return doubt ?? `已经有一条${kind}${marks && `（${marks}）`}`
  }

  /** The newest first, and on to one that stood there before. Without numbers all of them. */
  async function read(sent: Sent, newest = Infinity) {
    const rows: Found[] = []
    for (let pagenum = 1; pagenum <= MOST_PAGES; pagenum++) {
      const answer = await quietly(() => list!(sent, { pagenum, pagesize: PAGE_SIZE }))
      const { rows: more, count = 0 } = 'rows' in answer ? answer : { rows: answer }
      rows.push(...more)
      if (!more.length || rows.length >= count || more.some(row => numberOf(row) <= newest)) break
    }
    return rows
  }

  async function holding(sent: Sent, rows: readonly Found[], newest = 0, most = rows.length) {
    const found: { row: Found; isWhole: boolean }[] = []
    const candidates = rows.filter(row => !(numberOf(row) <= newest) && counts?.(row, sent) !== false)
    for (const row of candidates.sort((one, other) => numberOf(other) - numberOf(one) || 0).slice(0, most)) {
      const told = asSent ? await quietly(() => asSent(row, sent)) : {}
      if (!told || !holds(told, Object.fromEntries(Object.keys(told).map(name => [name, sent[name as keyof Sent]])))) continue
      // Its own number is none that was sent.
      const likes = likeness({ ...row, id: undefined, ID: undefined, ...told }, { ...sent, id: undefined })
      if (likes) found.push({ row, isWhole: likes === 'all' || (likes === 'some' && Boolean(showsEnough || isUnique)) })
    }
    return found
  }

  /** The record as which an attempt has arrived, if any. Fails where there is no telling. */
  async function find(attempt: Attempt) {
    if (!list) throw new Error('Nothing lists it')
    const sent = attempt.sent as Sent
    const newest = isOnly || isUnique ? 0 : attempt.newest
    const rows = await read(sent, newest ?? 0)
    const found = await holding(sent, rows, newest, newest === undefined ? LATEST : undefined)
    const hasCome = found.some(({ row }) => numberOf(row)) || found.length > (newest ?? 0)
    const best = hasCome ? found.find(({ isWhole }) => isWhole) ?? found[0]! : undefined
    const isSure = best ? isOnly || (best.isWhole && newest !== undefined) : (attempt.until ?? 0) < Date.now()
    return { rows, row: best?.row, isWhole: best?.isWhole, isSure }
  }

  function look(form: Form, sent: Sent) {
    const seen: Form['seen'][string] = form.seen[nameOf(sent)] = {}
    if (list && !isOnly && !isUnique) {
      seen.looking = read(sent)
      seen.looking.then(rows => { seen.rows = rows }, () => {})
    }
    return seen
  }

  /** What was the newest when it went out, though nobody waits to hear it. */
  async function newestBefore(sent: Sent, { rows, looking }: Form['seen'][string]) {
    const known = (rows ?? await looking) as Found[] | undefined
    const isNumbered = known?.some(row => numberOf(row))
    // A list that comes later was made before if it holds nothing like it.
    if (!known || (!rows && (await holding(sent, known, 0, isNumbered ? 3 : undefined)).length)) return undefined
    // Records without numbers are told from one another only by how many are alike.
    if (!isNumbered) return (await holding(sent, known)).length
    return Math.max(...known.map(numberOf))
  }

  async function add(...given: Given): Promise<Answer | Arrived> {
    const page = thisPage()
    const form = formOn(page.key)
    const isOwn = form.kind === kind
    const place = form.place ?? page.address ?? ''
    const sent = await toSend(...given)
    const name = nameOf(sent)

    async function attempt(work: () => Promise<Answer>, row?: Found, newest?: Promise<number | undefined>) {
      // The form goes on changing what it holds. What nothing is compared with needn't lie on the phone.
      const begun = { place, kind, name, sent: list ? copy(sent) : {}, draft: isOwn ? form.draft?.() : undefined, row }
      return { answer: await attempts.during(begun, { work, isLost, newest }) }
    }

    /** What becomes of an earlier one whose answer got lost: an answer, unless the record is to be sent. */
    async function goOnFrom(last: Attempt): Promise<{ answer: Answer | Arrived } | { rows?: Found[] }> {
      // Nobody is asked about what can't go out anyway. Where the phone can't tell, it may.
      if (await networkType().catch(() => 'unknown') === 'none') {
        showToast(NO_NETWORK)
        throw new TransportError('No network')
      }
      const typed = (record: object) => removeKeysFromObject(record as Sent, filledIn)
      const isAsTyped = isEqual(typed(last.sent), typed(sent))
      // What a form fills in by itself is another day's the next morning: that corrects nothing.
      const isUnchanged = change && m(last.id).isSame(m(), 'day') ? isEqual(last.sent, sent) : isAsTyped
      const corrected = last.row as Found | undefined
      const found = corrected
        ? { row: corrected, rows: [corrected], isWhole: true, isSure: true }
        : await glance(() => find(last), LIST_TIMEOUT)
      const row = found?.row
      if (!row) {
        if (!found?.isSure) await askWhetherArrived(titleOf(sent))
        return { rows: found?.rows }
      }
      if (!found.isSure && await chooseAction([same, another], { title: `${textOf(row)}，可能就是上次提交的` }) === 1) return found
      // Where there is only one, somebody else may have made it: what was sent is put into it.
      const isDone = found.isWhole || !isOnly || !change
      if (isUnchanged && isDone && (!last.row || last.isFixed)) {
        attempts.settle(last)
        return { answer: { ...row, message: said } }
      }

      let title = `上次的${kind}已经交上去了，和现在写的不一样`
      if (change && !last.isFixed) {
        if (!isOnly && !isAsTyped && await chooseAction([correction, another], { title }) === 1) return found
        attempts.settle(last)
        try {
          return await attempt(() => change(row, sent), row)
        } catch (failure) {
          if (isLost(failure) || !page.isOpen()) throw failure
          attempts.keep({ ...last, row, isFixed: true })
          title = `上次的${kind}已经不能修改了`
        }
      }
      if (await chooseAction(isOnly ? [first] : [first, another], { title }) === 1) return found
      attempts.settle(last)
      // Whoever isn't led anywhere else must hear that it stands.
      if (!isOwn && !open) return { answer: { ...row, message: said } }
      if (isOwn) {
        form.end?.([last.sent])
        await page.leave()
      }
      await open?.(row, last.sent as Sent)
      throw new Error('It stands as it was sent first')
    }

    async function sendNew(rows?: Found[]) {
      // Where nobody could find out what became of the last one, either of them may turn up.
      const newest = !rows && last?.newest !== undefined
        ? Promise.resolve(last.newest)
        : newestBefore(sent, rows ? { rows } : form.seen[name] ?? look(form, sent)).catch(() => undefined)
      if (last) attempts.settle(last)
      delete form.seen[name]
      return attempt(() => send(sent), undefined, newest)
    }

    const last = attempts.lostFrom(place, kind).filter(attempt => attempt.name === name).at(-1)
    const outcome = last && await goOnFrom(last)
    const { answer } = outcome && 'answer' in outcome ? outcome : await sendNew(outcome?.rows)
    if (isOwn) form.end?.([sent])
    // The next one may be equal.
    if (form.goesOn) look(form, sent)
    return answer
  }

  const making: Making = {
    kind,
    async hasArrived(attempt) {
      const found = attempt.row ? undefined : await find(attempt).catch(() => undefined)
      if (!found?.isSure) return undefined
      if (found.row) await complete?.(found.row)
      return Boolean(found.row)
    },
  }
  return Object.assign(add, making, {
    /** For the setup of its form, told what `list` has to know: sees what is there already, which spares the user questions. */
    lookAhead(known: Partial<Sent> = {}) {
      // After a reload another page may lie over that of the form.
      look(formOn(hasInjectionContext() ? usePage().key : thisPage().key), known as Sent)
      return making
    },
  })
}

/** Cancelling ends the sending as a failure does. */
async function askWhetherArrived(title: string) {
  const text = '上次提交没有收到结果，可能已经成功。确定要再提交一次吗？'
  if (!await askModal({ title, text, confirmText: '再次提交' })) throw new Error('The user sends it no second time')
}
