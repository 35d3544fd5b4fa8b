import { onScopeDispose, ref, shallowRef } from 'vue'
import { isSet } from '@/common/answers'
import { busy } from '@/common/busy'
import { latest } from '@/common/latest'
import { failText } from '@/common/locate'
import { p } from '@/common/p'
import { useRecord } from '@/common/useRecord'
import { TransportError } from '@/kit/http'
import { onHide, onPullDown, onShow } from '@/kit/pages'
import { useScreenOn } from '@/kit/screen'
import { findPlace, listOpen, readCode, setAutoSign, setSignature, tellPresence, type TeamQrInfo } from './teamCode'

const HEARTBEAT_MS = 20000

/** The leader's code, who has signed in on it, and the server's knowledge that it is being shown. */
export function useTeamCode() {
  const code = shallowRef<TeamQrInfo>({})
  /** Why there is none. */
  const tip = shallowRef('')
  /** Unknown until the server has told them. */
  const needSignature = ref<boolean>()
  const autoSign = ref<boolean>()

  /** Where the code was made. */
  let place: Awaited<ReturnType<typeof findPlace>> | undefined
  const turns = latest()
  const switched = latest()
  async function loadCode(isRenewed = false) {
    const isCurrent = turns.start()
    const areSettingsCurrent = switched.current()
    try {
      const here = await findPlace()
      const loaded = await readCode(here, isRenewed)
      if (!isCurrent()) return
      code.value = loaded
      place = here
      tip.value = ''
      for (const [state, flag] of [[needSignature, loaded.need_signature], [autoSign, loaded.auto_sign]] as const) {
        if (areSettingsCurrent() || state.value === undefined) state.value = isSet(flag)
      }
    } catch (failure) {
      if (!isCurrent()) return
      // Only a renewal that may have reached the server ends the code before it.
      if (isRenewed && failure instanceof TransportError) code.value = {}
      tip.value = failText(failure, '获取定位失败，请开启系统定位后下拉刷新')
    }
  }

  /** The code before it must not be asked for meanwhile: it no longer holds. */
  let renewal: Promise<void> | undefined
  const renewCode = () => renewal ??= loadCode(true).finally(() => { renewal = undefined })

  /** Once it is renewed on another phone, nobody can sign in on the one before. */
  async function followCode() {
    if (renewal || !place) return
    const isCurrent = turns.current()
    const now = await readCode(place, false, { isSilent: true }).catch(() => undefined)
    if (now && isCurrent()) code.value = now
  }

  const { record: open, hasFailed, load: loadOpen } = useRecord(listOpen, { reloads: 'shown', isSilent: true })

  let heartbeat: ReturnType<typeof setInterval> | undefined
  function stop() {
    if (!heartbeat) return
    clearInterval(heartbeat)
    heartbeat = undefined
    void tellPresence(false)
  }
  function start() {
    stop()
    void tellPresence(true)
    heartbeat = setInterval(() => {
      void tellPresence(true)
      // The leader sees who has scanned it meanwhile.
      void loadOpen()
      void followCode()
    }, HEARTBEAT_MS)
  }

  const readAgain = () => { if (!renewal) void loadCode() }
  onShow(() => {
    readAgain()
    start()
  })
  onHide(stop)
  onScopeDispose(stop)
  useScreenOn()
  onPullDown(() => Promise.all([renewCode(), loadOpen()]))

  /** The switch shows the wish at once, and then what the server has settled on. */
  function change(state: typeof autoSign, send: (isOn: boolean) => Promise<boolean>, said: [on: string, off: string]) {
    const taps = latest()
    return async (isOn: boolean) => {
      switched.drop()
      const isCurrent = taps.start()
      const before = state.value
      state.value = isOn
      const settled = await send(isOn).catch((failure: unknown) => {
        // The server may have switched even though its answer was lost.
        if (failure instanceof TransportError) readAgain()
      })
      if (!isCurrent()) return
      state.value = settled ?? before
      if (settled !== undefined) p.t(said[settled ? 0 : 1])
    }
  }

  return {
    code, tip, open, hasFailed, loadOpen, needSignature, autoSign,
    changeSignature: change(needSignature, setSignature, ['已开启：工人需签名后签到', '已关闭：考勤码无需签名']),
    changeAutoSign: change(autoSign, setAutoSign, ['已开启：下属打开APP自动签到', '已关闭：下属需扫码签到']),
    async renew() {
      await busy(renewCode(), '重新定位中...')
      if (!tip.value) p.t('二维码已刷新')
    },
  }
}
