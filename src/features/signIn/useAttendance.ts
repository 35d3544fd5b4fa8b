import { onScopeDispose, shallowRef, watch, type Ref } from 'vue'
import { settingsOf } from '@/common/answers'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { latest } from '@/common/latest'
import { findSigner } from '@/common/locate'
import type { MapPoint } from '@/common/location'
import { m } from '@/common/m'
import { once, wait } from '@/common/timing'
import { p } from '@/common/p'
import { storedUser } from '@/features/account/userRecord'
import { askModal } from '@/kit/feedback'
import { TransportError } from '@/kit/http'
import { openPage } from '@/kit/pages'
import { locationAuthorized } from '@/kit/permissions'
import { confirmFar } from './signIn'
import { isOutOfRange, isSignedIn, notSigned, signState, workedTime, type SignAnswer, type SignState } from './signStatus'

const ATTEMPT_EVERY_MS = 60000
const ATTEMPT_LOCATION_MS = 8000

interface SignOutResult {
  time: string
  /** The worked time of a team sign-in. */
  worked: string
}

/** Today's sign-in on the home page: read, attempted by itself, and ended. */
export function useAttendance(active: Ref<boolean>) {
  /** Nothing until the server has told it. */
  const state = shallowRef<SignState>()
  const result = shallowRef<SignOutResult | null>(null)
  const readings = latest()
  let reading: Promise<void> | null = null
  let nextAttempt = 0
  let isSigningOut = false

  function dropReading() {
    readings.drop()
    reading = null
  }
  watch(active, () => {
    dropReading()
    nextAttempt = 0
    void refreshStatus({ silent: true })
  }, { immediate: true })
  onScopeDispose(dropReading)

  /** All callers share one question; a forced one asks anew and drops the answer that is still out. */
  async function refreshStatus({ silent = false, force = false } = {}) {
    // What is read while a sign-out is out may be true no longer; the state is read again after it.
    if (!active.value || isSigningOut) return
    if (force) dropReading()
    await (reading ??= read(silent))
  }

  function read(isSilent: boolean) {
    const isCurrent = readings.current()
    const question = api.isSigned<SignAnswer>({}, { isSilent }).then(answer => {
      if (!isCurrent()) return
      state.value = signState(settingsOf(answer))
      if (!isSignedIn(state.value)) void attemptSignIn()
    }).finally(() => {
      if (reading === question) reading = null
    })
    return question
  }

  /** The server signs people in who stand on their site. Nobody asked for it, so nobody is asked or told anything. */
  async function attemptSignIn() {
    if (Date.now() < nextAttempt) return
    nextAttempt = Date.now() + ATTEMPT_EVERY_MS
    const isCurrent = readings.current()
    if (!await locationAuthorized()) return
    const here = await Promise.race([p.location({ isSilent: true }).catch(() => undefined), wait(ATTEMPT_LOCATION_MS)])
    if (!here?.latitude || !isCurrent()) return
    await api.isSigned({ latitude: here.latitude, longitude: here.longitude }, { isSilent: true })
    if (isCurrent()) await refreshStatus({ force: true, silent: true })
  }

  const tapSignButton = once(async () => {
    if (!isSignedIn(state.value)) return storedUser() ? openPage('/pages/user/signIn/signIn') : p.t('身份信息还在加载，请稍后再试')
    if (!await askModal({ text: '确认下班打卡吗？' })) return
    dropReading()
    isSigningOut = true
    try {
      await signOut(state.value!)
    } finally {
      isSigningOut = false
      void refreshStatus({ silent: true })
    }
  })

  /** Once confirmed it runs to its end, whatever becomes of the page meanwhile. */
  async function signOut(signIn: SignState) {
    const here = await findSigner()
    if (!here) return
    const worked = await (signIn.isTeamSign ? endTeamSign(signIn, here) : endOwnSign(signIn, here))
    if (worked === undefined) return
    state.value = notSigned
    result.value = { time: m().format('HH:mm'), worked }
  }

  async function endOwnSign(signIn: SignState, { latitude, longitude }: MapPoint) {
    const isFar = isOutOfRange(signIn, { latitude, longitude })
    if (isFar && !await confirmFar('签退', signIn.isOutsideWork && '本次签到为外出类工作')) return
    await busy(api.signOut({ id: signIn.id, longitude, latitude, isturn: 0, is_anomaly: isFar ? 1 : 0 }))
    return ''
  }

  async function endTeamSign({ id }: SignState, { latitude, longitude }: MapPoint) {
    const answer = await busy(api.teamSignEnd<{ work_minutes: number; work_days: number }>({ signed_id: id, latitude, longitude }))
      .catch((failure: unknown) => {
        // Of a lost answer nobody knows; the state is read again after it.
        if (!(failure instanceof TransportError)) p.t('签退失败，请重试')
      })
    if (!answer) return
    const { work_minutes, work_days } = settingsOf(answer)
    return Number(work_minutes) > 0 ? `本次工时 ${workedTime(Number(work_minutes))}（折合 ${work_days} 工日）` : ''
  }

  return { state, result, refreshStatus, tapSignButton }
}
