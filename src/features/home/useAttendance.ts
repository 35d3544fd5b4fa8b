import { onScopeDispose, shallowRef, watch, type Ref } from 'vue'
import { api } from '@/common/api'
import { latest } from '@/common/latest'
import type { LocationResult } from '@/common/location'
import { m } from '@/common/m'
import { once, wait } from '@/common/timing'
import { p } from '@/common/p'
import { askModal, hideOverlay } from '@/kit/feedback'
import { openPage } from '@/kit/pages'
import { isOutOfRange, notSigned, signState, workedTime, type SignAnswer } from './signStatus'

const ATTEMPT_EVERY_MS = 60000
const ATTEMPT_LOCATION_MS = 8000

export interface SignOutResult {
  time: string
  /** The worked time of a team sign-in. */
  worked: string
}

/** Today's sign-in on the home page: read, attempted by itself, and ended. */
export function useAttendance(active: Ref<boolean>) {
  const state = shallowRef(notSigned)
  const result = shallowRef<SignOutResult | null>(null)
  const steps = latest()
  let reading: Promise<void> | null = null
  let nextAttempt = 0

  function dropPending() {
    steps.drop()
    reading = null
  }
  watch(active, isActive => {
    if (isActive) nextAttempt = 0
    else dropPending()
  })
  onScopeDispose(dropPending)

  /** All callers share one question; a forced one asks anew and drops the answer that is still out. */
  async function refreshStatus({ silent = false, force = false } = {}) {
    if (!active.value) return
    if (force) dropPending()
    reading ??= read()
    await reading
    if (!silent) hideOverlay()
  }

  function read() {
    const isCurrent = steps.current()
    const question = api.isSigned<SignAnswer>().then(({ data }) => {
      if (!isCurrent()) return
      state.value = signState(data)
      if (state.value.code === 0 || state.value.code === 2) void attemptSignIn()
    }).finally(() => {
      if (reading === question) reading = null
    })
    return question
  }

  /** The server signs people in who stand on their site; the card learns of it by reading again. */
  async function attemptSignIn() {
    if (Date.now() < nextAttempt) return
    nextAttempt = Date.now() + ATTEMPT_EVERY_MS
    const isCurrent = steps.current()
    const here = await Promise.race([p.location().catch(() => undefined), wait(ATTEMPT_LOCATION_MS)])
    if (!here?.latitude || !isCurrent()) return
    await api.isSigned({ latitude: here.latitude, longitude: here.longitude })
    if (isCurrent()) await refreshStatus({ force: true, silent: true })
  }

  async function locate(): Promise<LocationResult | undefined> {
    p.l()
    try {
      return await p.location()
    } catch {
      p.t('获取定位失败，请检查系统定位是否开启或定位信号较弱')
    } finally {
      hideOverlay()
    }
  }

  async function tapSignButton() {
    if (state.value.code === 0) return openPage('/pages/user/signIn/signIn')
    if (await askModal({ text: '确认下班打卡吗？' })) await signOut()
  }

  const signOut = once(async () => {
    const isCurrent = steps.current()
    const here = await locate()
    if (!here || !isCurrent()) return
    const { id, isTeamSign } = state.value
    if (isTeamSign && id > 0) return endTeamSign(here, isCurrent)

    const isFar = isOutOfRange(state.value, here)
    if (isFar && !await confirmFarSignOut()) return
    if (!isCurrent()) return
    p.l()
    await api.signOut({ id, longitude: here.longitude, latitude: here.latitude, isturn: 0, is_anomaly: isFar ? 1 : 0 })
    if (isCurrent()) await showResult('')
  })

  async function confirmFarSignOut() {
    if (state.value.isOutsideWork) {
      return askModal({
        text: '当前位置在此项目签退范围之外，本次签到为外出类工作，是否继续签退？',
        confirmText: '继续签退',
      })
    }
    await askModal({ text: '当前位置在此项目签退范围之外，无法签退', confirmText: '确认' })
    return false
  }

  async function endTeamSign(here: LocationResult, isCurrent: () => boolean) {
    p.l()
    const answer = await api.teamSignEnd<{ work_minutes: number; work_days: number }>({
      signed_id: state.value.id,
      latitude: here.latitude,
      longitude: here.longitude,
    }).catch(() => p.t('签退失败，请重试'))
    if (!answer || !isCurrent()) return
    const minutes = Number(answer.data?.work_minutes) || 0
    await showResult(minutes > 0 ? `本次工时 ${workedTime(minutes)}（折合 ${answer.data.work_days} 工日）` : '')
  }

  async function showResult(worked: string) {
    result.value = { time: m().format('HH:mm'), worked }
    await refreshStatus({ force: true })
  }

  return { state, result, refreshStatus, tapSignButton }
}
