import { computed, nextTick, ref, shallowRef } from 'vue'
import { api } from '@/common/api'
import { latest } from '@/common/latest'
import { wait } from '@/common/timing'
import { p } from '@/common/p'
import { globalData } from '@/common/store'
import type { MenuGroup } from '@/features/account/menu'
import { sourceFrom } from '@/features/account/session'
import {
  EntryPendingState, entryPendingState, hasNoCompany, keepUser, type UserRecord,
} from '@/features/account/userRecord'
import { hideOverlay } from '@/kit/feedback'
import { onHide, onShow, replacePage, thisPage } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { useAdverts } from './adverts'
import { entryGate } from './entryGate'
import {
  currentCompany, currentIdentity, identityDisplayList, type IdentityCompany, type IdentityProject,
} from './HomeIdentityHelpers'
import { useHomePoll } from './useHomePoll'

/**
 * The home page's data. Every time the page comes to the front it starts a visit; answers that come after the visit has
 * ended change nothing.
 */
export function useHome(refreshAttendance: () => Promise<unknown>) {
  const isActive = ref(false)
  const companies = shallowRef<IdentityCompany[]>([])
  const info = shallowRef<Partial<UserRecord>>({})
  const menu = shallowRef(storage.get<MenuGroup[]>('menu') ?? [])
  const ready = ref(false)
  const noCompany = ref(false)
  const entryPending = ref(0)
  const examRequired = ref(false)
  const asksForStructure = ref(false)

  const identity = computed(() => currentIdentity(companies.value))
  const gate = computed(() => entryGate(entryPending.value, examRequired.value))

  const visits = latest()
  const carousel = useAdverts()
  const poll = useHomePoll(refreshAttendance)

  onShow(async () => {
    poll.stop()
    isActive.value = true
    const isCurrent = visits.start()
    void nextTick(refreshAttendance)
    void loadDefaultProject(isCurrent)
    await load(isCurrent)
  })

  function leave() {
    isActive.value = false
    visits.drop()
    poll.stop()
  }
  onHide(leave)

  async function load(isCurrent: () => boolean) {
    p.l()
    try {
      const { data } = await api.v2AppUserGetUserIdentities<IdentityCompany[]>()
      if (!isCurrent()) return
      companies.value = Array.isArray(data) ? data : []
      const record = await api.getuserInfo<UserRecord>({
        org_identities_id: currentCompany(companies.value)?.id ?? 0,
        source_from: sourceFrom(),
      })
      if (isCurrent()) apply(record.data, isCurrent)
    } finally {
      if (isCurrent()) hideOverlay()
    }
  }

  function apply(record: UserRecord, isCurrent: () => boolean) {
    ready.value = true
    info.value = record
    noCompany.value = hasNoCompany(record)
    entryPending.value = entryPendingState(record)
    examRequired.value = false
    if (record.app_menu?.length) keepMenu(record.app_menu)
    globalData.name = record.Name
    keepUser(record)

    if (noCompany.value) {
      menu.value = []
      poll.clear()
      return
    }
    if (entryPending.value === EntryPendingState.exam || entryPending.value === EntryPendingState.review) return
    void checkExam(record, isCurrent)
    void checkStructure(isCurrent)
    void carousel.load(record, isCurrent).catch(() => {})
    poll.start()
  }

  function keepMenu(groups: MenuGroup[]) {
    menu.value = groups
    storage.set('menu', groups)
  }

  async function loadDefaultProject(isCurrent: () => boolean) {
    const { data } = await api.getDefaultProjects<{ proid: number }>()
    if (isCurrent()) storage.set('signpro', data.proid)
  }

  async function checkExam({ project_id, org_self_person_id }: UserRecord, isCurrent: () => boolean) {
    if (!project_id) return
    const person = Number(org_self_person_id) > 0 ? { person_id: org_self_person_id } : {}
    const answer = await api.examEntryExamGate<{ need_exam: number }>({ project_id, ...person }).catch(() => undefined)
    if (isCurrent()) examRequired.value = Number(answer?.data?.need_exam) === 1
  }

  async function checkStructure(isCurrent: () => boolean) {
    const { data } = await api.isPopSetOrg<{ is_pop_set_org: number }>()
    if (!isCurrent() || data?.is_pop_set_org !== 1) return
    asksForStructure.value = menu.value.some(({ child }) =>
      child?.some(({ childs }) => childs?.some(({ Name }) => Name === '组织架构')))
  }

  async function switchProject(companyId: number, { project_id, departments }: IdentityProject) {
    const isCurrent = visits.current()
    p.l()
    const { data } = await api.v2AppUserUpUserIdentitiesDefaultId<MenuGroup[]>({
      id: companyId,
      project_id,
      person_id: departments?.person_id,
    })
    if (!isCurrent()) return
    hideOverlay()
    if (data?.length) storage.set('menu', data)
    leave()
    // Masked: what is tapped now would be replaced by the new home page.
    p.t('切换成功', 'none', 1000, true)
    const { isOnTop } = thisPage()
    await wait(1000)
    // A page that a push message opened stays; home loads anew when it is back on top.
    if (isOnTop()) await replacePage('/pages/user/index/index')
  }

  return {
    isActive, identity, info, menu, ready, noCompany, gate, asksForStructure, carousel, switchProject,
    companies: computed(() => identityDisplayList(companies.value)),
    activeCompany: computed(() => (currentCompany(companies.value) ?? companies.value[0])?.id),
    counts: poll.counts,
  }
}
