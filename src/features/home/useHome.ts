import { computed, ref, watch } from 'vue'
import { busy } from '@/common/busy'
import { latest } from '@/common/latest'
import { p } from '@/common/p'
import { once } from '@/common/timing'
import { useRecord } from '@/common/useRecord'
import { storedMenu } from '@/features/account/menu'
import {
  dropUser, EntryPendingState, entryPendingState, hasNoCompany, keepUser, storedUser, type UserRecord,
} from '@/features/account/userRecord'
import { onHide, onShow } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { useAdverts } from './adverts'
import { entryGate } from './entryGate'
import { currentCompany, currentIdentity, identityDisplayList, type IdentityChoice } from './HomeIdentityHelpers'
import { needsExam, needsStructure, readDefaultProject, readHome, storedIdentity, switchIdentity, type Home } from './homeRecord'
import { useHomePoll } from './useHomePoll'

/** The home page's data, loaded each time the page is shown, and its counts, asked for as long as it is. */
export function useHome(refreshAttendance: () => Promise<unknown>) {
  const { record: home, hasFailed, isOutdated, load } = useRecord<Home>(readHome, { reloads: 'shown' })
  // Nobody who opens the app waits for what the phone knows, but whoever wasn't admitted may be by now.
  const user = storedUser()
  if (user && !hasNoCompany(user) && !entryPendingState(user)) home.value = { user }
  const companies = computed(() => home.value?.companies ?? [])
  const info = computed<Partial<UserRecord>>(() => home.value?.user ?? {})
  const menu = computed(() => info.value.app_menu?.length ? info.value.app_menu : storedMenu())

  const noCompany = computed(() => hasNoCompany(info.value))
  const entryPending = computed(() => entryPendingState(info.value))
  const examRequired = ref(false)
  const isAdmitted = computed(() =>
    !noCompany.value && entryPending.value !== EntryPendingState.exam && entryPending.value !== EntryPendingState.review)

  const isActive = ref(false)
  onShow(() => { isActive.value = true })
  onHide(() => { isActive.value = false })

  const carousel = useAdverts()
  const poll = useHomePoll(
    () => isActive.value && isAdmitted.value && (home.value !== undefined || hasFailed.value),
    // Somebody whose home didn't load shouldn't have to ask for it once the connection is back.
    () => Promise.all([refreshAttendance(), isOutdated.value && load({ isSilent: true })]),
  )

  const records = latest()
  const asksForStructure = ref(false)
  /** Whoever puts it off is asked again by the next start, not each time they come home. */
  let askedAt: number | undefined
  watch(home, async record => {
    const isCurrent = records.start()
    if (!record || !isAdmitted.value) {
      examRequired.value = false
      poll.clear()
    }
    if (!record) return
    keepUser(record.user)
    // The identity may have changed since the last time.
    void readDefaultProject().then(id => { if (isCurrent()) storage.set('signpro', id) })
    if (!isAdmitted.value) return

    void carousel.load(record.user, isCurrent)
    if (askedAt !== record.user.org_identities_id) {
      void needsStructure(menu.value).then(isNeeded => {
        if (!isCurrent()) return
        asksForStructure.value = isNeeded
        askedAt = record.user.org_identities_id
      })
    }
    const isRequired = await needsExam(record.user)
    if (isCurrent()) examRequired.value = isRequired
  })

  const switchProject = once(async (choice: IdentityChoice) => {
    try {
      await busy(switchIdentity(choice))
    } finally {
      // The server may have switched even though its answer was lost: only what it says now counts.
      home.value = undefined
      dropUser()
      await load()
    }
    // Masked: a second tap on the identity mustn't open what the picker has uncovered.
    p.t('切换成功', 'none', 1000, true)
  })

  return {
    isActive, info, menu, hasFailed, load, noCompany, asksForStructure, carousel, switchProject,
    ready: computed(() => home.value !== undefined),
    gate: computed(() => entryGate(entryPending.value, examRequired.value)),
    identity: computed(() => (home.value?.companies ? currentIdentity(companies.value) : storedIdentity())),
    companies: computed(() => identityDisplayList(companies.value)),
    activeCompany: computed(() => (currentCompany(companies.value) ?? companies.value[0])?.id),
    counts: poll.counts,
  }
}
