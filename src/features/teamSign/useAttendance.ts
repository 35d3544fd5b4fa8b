import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { busy } from '@/common/busy'
import { latest } from '@/common/latest'
import { useRecord } from '@/common/useRecord'
import { onPullDown, onShow } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { isCompanyIdentity, keepView, listPlaces, readAttendance, readView, viewKey, type AttendanceViewState } from './attendance'
import { thisMonth, today } from './calendar'

const FOLDING = 'team_sign_attendance_calendar_expanded'

/** The attendance of a crew, a project, or the user alone: on a day or in a month. */
export function useAttendance() {
  let key = viewKey()
  const view = reactive<AttendanceViewState>(readView(key))
  const dateFor = (mode: AttendanceViewState['mode']) => (mode === 'month' ? thisMonth() : today())
  const date = ref(dateFor(view.mode))

  const isExpanded = ref(storage.get(FOLDING) !== false)
  watch(isExpanded, isWhole => storage.set(FOLDING, isWhole))

  const { record: places } = useRecord(async () => {
    const offered = isCompanyIdentity() ? await listPlaces() : []
    if (offered.length && !offered.some(({ id }) => id === view.projectId)) Object.assign(view, { projectId: 0, nodeId: 0 })
    return offered
  }, { reloads: 'never', isSilent: true })

  const sheet = shallowRef<Awaited<ReturnType<typeof readAttendance>>>()
  const hasFailed = shallowRef(false)
  /** They stay while one moves within their month. */
  const signDays = shallowRef<string[]>([])
  const turns = latest()

  async function load() {
    const isCurrent = turns.start()
    hasFailed.value = false
    try {
      const loaded = await busy(turns.whileCurrent(readAttendance(view, date.value)))
      if (!isCurrent()) return
      sheet.value = loaded
      signDays.value = loaded.signDays
    } catch {
      if (!isCurrent()) return
      sheet.value = undefined
      // The department may be gone.
      if (view.nodeId) view.nodeId = 0
      else hasFailed.value = true
    }
  }

  watch(() => [view.scope, view.projectId, view.nodeId, date.value.slice(0, 7)].join(), () => { signDays.value = [] })
  watch([() => ({ ...view }), date], ([now]) => {
    keepView(key, now)
    sheet.value = undefined
    void load()
  })

  onShow(() => {
    const isSame = key === viewKey()
    key = viewKey()
    if (isSame) return load()
    Object.assign(view, readView(key))
    date.value = dateFor(view.mode)
  })
  onPullDown(load)

  return {
    view, date, isExpanded, places, sheet, hasFailed, signDays, load,
    isCompany: computed(isCompanyIdentity),
    changeMode(mode: AttendanceViewState['mode']) {
      if (mode === view.mode) return
      view.mode = mode
      date.value = mode === 'month' ? date.value.slice(0, 7) : today()
    },
    changeProject: (projectId: number) => Object.assign(view, { projectId, nodeId: 0 }),
  }
}
