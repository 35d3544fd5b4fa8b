import { onScopeDispose, provide, watch } from 'vue'
import { busy } from '@/common/busy'
import { m } from '@/common/m'
import { sentFrom } from '@/common/saving'
import { debounce } from '@/common/timing'
import { dropLostFiles, isDraftKey } from '@/components/upload/draftFiles'
import { onHide, topRoute, usePage } from '@/kit/pages'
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
  /** The form stays open once it is sent: what is changed from then on is the draft of the next one. */
  goesOn?: boolean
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
  { fields = Object.keys(form) as (keyof Form)[], isBegun = () => true, isNewer = false, until, goesOn = false }:
  DraftOptions<Form> = {},
) {
  const page = usePage()
  const { person_id } = ownPost()
  const kept = ownDraft<Form & { kept_at?: number }>(name)
  const isOver = ({ kept_at = 0, ...kept }: Form & { kept_at?: number }) =>
    until && Date.now() - kept_at > HALF_A_DAY_MS && m(until(kept as Form)).isBefore(m())
  if (kept && !isNewer && !isOver(kept)) {
    // Whoever comes back while the form is still being sent goes on with it only if that fails.
    const sending = sentFrom(topRoute())
    if (sending) {
      void busy(sending).then(() => {
        if (ownDraft<typeof kept>(name)?.kept_at === kept.kept_at) return
        isOpen = false
        page.beginAnew()
      })
    }
    for (const field of fields) if (field in kept) form[field] = kept[field]
    void dropLostFiles(form)
  }

  let isOpen = true
  let isChanged = isNewer
  function keep() {
    // What another page has kept since is newer than what stood here before.
    if (!isOpen || !isChanged) return
    isChanged = false
    if (!isBegun()) return storage.remove(name)
    storage.set(name, { ...Object.fromEntries(fields.map(field => [field, form[field]])), person_id, kept_at: Date.now() })
  }
  const keepSoon = debounce(keep, 500)
  watch(() => fields.map(field => form[field]), () => {
    isChanged = true
    isOpen ||= goesOn
    keepSoon()
  }, { deep: true, immediate: isNewer })
  // Later there may be no time left.
  onHide(keep)
  onScopeDispose(keep)
  provide(isDraftKey, () => isOpen)

  return {
    /** Once the form has been sent. */
    drop() {
      isOpen = false
      storage.remove(name)
    },
    /** Once a part of it has been sent and taken out: nobody watches a form whose page has closed meanwhile. */
    keep() {
      isChanged = true
      keep()
    },
  }
}
