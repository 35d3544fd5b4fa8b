import { onScopeDispose, provide, watch } from 'vue'
import { haveArrived, keepTries, openTries, type Tries } from '@/common/addOnce'
import { busy } from '@/common/busy'
import { m } from '@/common/m'
import { sentFrom } from '@/common/saving'
import { debounce, withTimeout } from '@/common/timing'
import { dropLostFiles, isDraftKey } from '@/components/upload/draftFiles'
import { showToast } from '@/kit/feedback'
import { onHide, usePage } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { ownPost } from './userRecord'

const HALF_A_DAY_MS = 12 * 3600_000

interface DraftOptions<Form> {
  /** To begin with, all fields. Those that follow from others are left out, or a form that was only looked at leaves a draft. */
  fields?: (keyof Form)[]
  /** Where the form fills in some fields by itself: whether there is anything to keep. */
  isBegun?: () => unknown
  /** What the form holds already replaces an older draft. */
  isNewer?: boolean
  /** When the days are over that it is about, as "YYYY-MM-DD HH:mm". After that it lasts an interruption, but no night. */
  until?: (kept: Form) => string
  /** Where it is sent in parts: takes out those that turn out to have arrived, and says whether anything is left. */
  takeOut?(arrived: object[]): boolean
  /** The form stays open once it is sent: what is changed from then on is the draft of the next one. */
  goesOn?: boolean
}

/** What is kept beside the fields. */
interface Kept {
  kept_at?: number
  /** What has been sent of it without an answer. */
  tries?: Tries
  /** Nothing has been changed since it was sent. */
  is_sent?: true
}

/** What the user has put into a form and not sent. */
export function ownDraft<Form extends object>(name: string) {
  const kept = storage.get<Form & { person_id?: unknown } | ''>(name)
  return kept && kept.person_id === ownPost().person_id ? kept : undefined
}

/**
 * Keeps what somebody puts into a form until it is sent. Texts, photos and recordings outlast a phone call, a reload and an
 * app that the system ends. The name says what the form is about: each record has a draft of its own, and so has each person.
 */
export function useDraft<Form extends object>(
  name: string, form: Form,
  { fields = Object.keys(form) as (keyof Form)[], isBegun = () => true, isNewer = false, until, takeOut, goesOn = false }:
  DraftOptions<Form> = {},
) {
  const page = usePage()
  const { person_id } = ownPost()
  const kept = ownDraft<Form & Kept>(name)
  const isOver = ({ kept_at = 0, ...kept }: Form & Kept) =>
    until && Date.now() - kept_at > HALF_A_DAY_MS && m(until(kept as Form)).isBefore(m())
  const takesUp = kept && !isNewer && !isOver(kept)
  keepTries(page.id, {
    tries: takesUp ? kept.tries : {},
    keep() {
      keep()
      const now = isOpen && ownDraft<Form & Kept>(name)
      if (now) storage.set(name, { ...now, tries: openTries(page.id), is_sent: true })
    },
    drop,
  })
  if (takesUp) {
    const sending = sentFrom(page.route)
    if (sending || (kept.is_sent && kept.tries)) void busy(beginAnewOnceSent(kept, sending))
    for (const field of fields) if (field in kept) form[field] = kept[field]
    void dropLostFiles(form)
  }

  /** Whoever comes back to a form that has been sent, or still is, goes on with it only if that fails. */
  async function beginAnewOnceSent({ kept_at }: Kept, sending?: Promise<unknown>) {
    await sending
    const now = ownDraft<Form & Kept>(name)
    if (now?.kept_at === kept_at) {
      keepTries(page.id, { tries: now?.tries })
      // Where there is hardly any reception nobody waits for it: sending the form looks once more.
      const hasArrived = now?.is_sent && now.tries &&
        await withTimeout(haveArrived(now.tries), 4000, 'arrival timeout').catch(() => false)
      if (!hasArrived || isChanged) return
      // Whoever finds the form empty after a failure would fill it in once more.
      showToast(`上次的${Object.values(now.tries!)[0]!.kind}已提交成功`, { icon: 'success', duration: 3000 })
      if (takeOut?.(Object.values(now.tries!).map(({ sent }) => sent!))) return void keepTries(page.id, { tries: {} })
      drop()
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
    if (!isBegun()) return storage.remove(name)
    const values = Object.fromEntries(fields.map(field => [field, form[field]]))
    storage.set(name, { ...values, person_id, kept_at: Date.now(), tries: openTries(page.id) })
  }
  const keepSoon = debounce(keep, 500)
  // A form that fills in once more what it holds hasn't changed.
  watch(() => JSON.stringify(fields.map(field => form[field])), () => {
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
    storage.remove(name)
  }

  return {
    /** Once the form has been sent. */
    drop,
    /** Once a part of it has been sent and taken out: nobody watches a form whose page has closed meanwhile. */
    keep() {
      isChanged = true
      keep()
    },
  }
}
