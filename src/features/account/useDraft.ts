import { onScopeDispose, provide, watch } from 'vue'
import { followDraft, type Making } from '@/common/addOnce'
import { attempts } from '@/common/attempts'
import { busy } from '@/common/busy'
import { m } from '@/common/m'
import { glance } from '@/common/request'
import { sentFrom } from '@/common/saving'
import { debounce } from '@/common/timing'
import { dropLostFiles, isDraftKey } from '@/components/upload/draftFiles'
import { showToast } from '@/kit/feedback'
import { onHide, usePage } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { hasTypedSince } from '@/kit/taps'
import { ownPost } from './userRecord'

const HALF_A_DAY_MS = 12 * 3600_000

interface DraftOptions<Form> {
  /** What the form makes, such as `addNotice.lookAhead()`: the draft goes with its success, and knows what became of a lost answer. */
  makes?: Making
  /** To begin with, all fields. Those that follow from others are left out, or a form that was only looked at leaves a draft. */
  fields?: (keyof Form)[]
  /** Where the form fills in some fields by itself: whether there is anything to keep. */
  isBegun?: () => unknown
  /** What the form holds already replaces an older draft. */
  isNewer?: boolean
  /**
   * When the days are over that it is about, as "YYYY-MM-DD HH:mm". After that it lasts an interruption, but no night; and
   * until it goes they stay the same days.
   */
  until?: (kept: Form) => string
  /** Where it is sent in parts: takes out those that turn out to have arrived, and says whether anything is left. */
  takeOut?(arrived: object[]): boolean
  /** The form stays open once it is sent: what is changed from then on is the draft of the next one. */
  goesOn?: boolean
}

/** One of several tabs in which the app may be open in a browser: they share their drafts. */
const TAB = Math.random()

/** What is kept beside the fields. */
interface Kept {
  kept_at?: number
  kept_in?: number
  /** What stood there by itself, such as a time that was "now", and will be told anew. */
  untouched?: PropertyKey[]
}

/** What the user has put into a form and not sent. */
export function ownDraft<Form extends object>(name: string) {
  const kept = storage.get<Form & { person_id?: unknown } | ''>(name)
  return kept && String(kept.person_id) === String(ownPost().person_id) ? kept : undefined
}

/**
 * Keeps what somebody puts into a form until it is sent. Texts, photos and recordings outlast a phone call, a reload and an
 * app that the system ends. The name says what the form is about: each record has a draft of its own, and so has each person.
 */
export function useDraft<Form extends object>(
  name: string, form: Form,
  { makes, fields = Object.keys(form) as (keyof Form)[], isBegun = () => true, isNewer = false, until, takeOut, goesOn = false }:
  DraftOptions<Form> = {},
) {
  const page = usePage()
  const { person_id } = ownPost()
  const isOver = ({ kept_at = 0, ...kept }: Form & Kept) =>
    until && Date.now() - kept_at > HALF_A_DAY_MS && m(until(kept as Form)).isBefore(m())
  /** What has been sent without an answer, until the user has heard what became of it. */
  const lost = () => (makes ? attempts.lostFrom(name, makes.kind).filter(({ draft }) => draft) : [])
  const lastSent = () => lost().at(-1)?.draft as Form & Kept | undefined

  const textOf = (field: keyof Form) => JSON.stringify(form[field])
  const begun = fields.map(textOf)
  const stored = ownDraft<Form & Kept>(name)
  /** What another tab has kept meanwhile isn't this form's. */
  function remove() {
    const now = ownDraft<Kept>(name)
    if (now?.kept_in === TAB || now?.kept_at === stored?.kept_at) storage.remove(name)
  }
  // Whatever became of the draft, nobody types once more what hasn't arrived.
  const kept = isNewer ? undefined : stored && !isOver(stored) ? stored : lastSent()
  followDraft(page.key, {
    place: name,
    kind: makes?.kind,
    draft() {
      keep()
      return { ...valuesOf(), person_id, kept_at: ownDraft<Kept>(name)?.kept_at }
    },
    end,
    goesOn,
  })
  if (kept) {
    const sending = sentFrom(page.route)
    if (sending || lost().length) void busy(lookBack(kept, sending))
    // What was sent must stay as it was, or it would seem to be corrected. And whoever wrote of a day meant the one that stood there.
    const isSettled = lastSent()?.kept_at === kept.kept_at || (until && !m(kept.kept_at).isSame(m(), 'day'))
    const untouched = (!isSettled && kept.untouched) || []
    for (const field of fields) if (field in kept && !untouched.includes(field)) form[field] = kept[field]
    void dropLostFiles(form)
  }

  const openedAt = performance.now()
  /** Whoever comes back to a form that has been sent, or still is, goes on with it only if that fails. */
  async function lookBack({ kept_at }: Kept, sending?: Promise<unknown>) {
    await sending
    if (!sending || ownDraft<Kept>(name)?.kept_at === kept_at) {
      // What was changed since is compared with what has arrived once it is sent.
      if (lastSent()?.kept_at !== kept_at) return
      const sent = takeOut ? lost() : lost().slice(-1)
      // Where there is hardly any reception nobody waits for it: sending the form looks once more.
      const outcomes = await glance(() => Promise.all(sent.map(makes!.hasArrived))) ?? [undefined]
      // The overlay takes all taps, but where the cursor stands in the form somebody may have typed on.
      if (outcomes.includes(undefined) || hasTypedSince(openedAt)) return
      const arrived = sent.filter((_, index) => outcomes[index])
      // Whoever finds the form empty after a failure would fill it in once more.
      if (arrived.length) showToast(`上次的${makes!.kind}已提交成功`, { icon: 'success', duration: 3000 })
      else showToast(`上次的${makes!.kind}没有提交成功`, { duration: 3000 })
      for (const attempt of sent) {
        if (arrived.includes(attempt)) attempts.settle(attempt)
        else attempts.change(attempt, { draft: undefined })
      }
      if (arrived.length) end(arrived.map(({ sent }) => sent))
      else keepNow()
      if (isOpen) return
    }
    isOpen = false
    page.beginAnew()
  }

  let isOpen = true
  let isChanged = isNewer
  function keep() {
    // What another page has kept since is newer than what stood here before.
    if (!isOpen || !isChanged) return
    isChanged = false
    if (!isBegun()) return remove()
    const untouched = fields.filter((field, index) => textOf(field) === begun[index])
    storage.set(name, { ...valuesOf(), person_id, kept_at: Date.now(), kept_in: TAB, untouched })
  }
  const valuesOf = () => Object.fromEntries(fields.map(field => [field, form[field]]))
  /** Once its page has closed, nobody watches the form. */
  function keepNow() {
    isChanged = true
    keep()
  }
  const keepSoon = debounce(keep, 500)
  // A form that fills in once more what it holds hasn't changed.
  watch(() => fields.map(textOf).join(), () => {
    isChanged = true
    isOpen ||= goesOn
    keepSoon()
  }, { immediate: isNewer })
  // Later there may be no time left.
  onHide(keep)
  onScopeDispose(keep)
  provide(isDraftKey, () => isOpen)

  function drop() {
    isOpen = false
    remove()
  }
  /** What has been made of the form goes, and the rest stays. */
  function end(made: object[]) {
    if (takeOut?.(made)) keepNow()
    else drop()
  }

  return {
    /** Once the form has been sent, where nothing that it `makes` tells. */
    drop,
    /** What was sent, while its answer is lost: what follows the day by itself must stay like that. */
    sent: () => lost().at(-1)?.sent,
  }
}
