import { reactive, ref, shallowRef, watch } from 'vue'
import { busy } from '@/common/busy'
import { latest } from '@/common/latest'
import { useRecord } from '@/common/useRecord'
import { onPullDown, onShow, replacePage } from '@/kit/pages'
import { storage } from '@/kit/storage'
import {
  isCompanyIdentity, keepView, listPlaces, readAttendance, readView, viewKey, type AttendanceNodeOption, type AttendanceViewState,
} from './attendance'
import { thisMonth, today } from './calendar'

const FOLDING = 'team_sign_attendance_calendar_expanded'

/** The attendance of a crew, a project, or the user alone: on a day or in a month. */
export function useAttendance() {
  const key = viewKey()
  const view = reactive<AttendanceViewState>(readView(key))
  const date = ref(view.mode === 'month' ? thisMonth() : today())

  const isExpanded = ref(storage.get(FOLDING) !== false)
  watch(isExpanded, isWhole => storage.set(FOLDING, isWhole))

  const isCompany = isCompanyIdentity()
  const { record: places, load: loadPlaces } = useRecord(
    async loading => (isCompany ? listPlaces(loading) : undefined), { reloads: 'never', isSilent: true },
  )
  watch(places, offered => {
    if (!offered!.some(({ id }) => id === view.projectId)) void show({ projectId: 0, nodeId: 0 })
  })

  const sheet = shallowRef<Awaited<ReturnType<typeof readAttendance>>>()
  const hasFailed = shallowRef(false)
  const nodes = shallowRef<AttendanceNodeOption[]>([])
  /** They stay while one moves within their month. */
  const signDays = shallowRef<string[]>([])
  watch(() => [view.scope, view.projectId, view.nodeId, date.value.slice(0, 7)].join(), () => { signDays.value = [] })
  const turns = latest()

  async function load(): Promise<void> {
    const isCurrent = turns.start()
    hasFailed.value = false
    try {
      const loaded = await busy(turns.whileCurrent(readAttendance(view, date.value)))
      if (!isCurrent()) return
      // A department of the user's other identity hides everybody here, and nothing would tell why.
      const isOffered = !view.nodeId || loaded.nodes.some(({ node_id }) => node_id === view.nodeId)
      if (view.scope === 'team' && !isOffered) return await show({ nodeId: 0 })
      sheet.value = loaded
      nodes.value = loaded.nodes
      signDays.value = loaded.signDays
    } catch {
      if (!isCurrent()) return
      sheet.value = undefined
      nodes.value = []
      signDays.value = []
      // The department may be gone.
      if (view.nodeId) await show({ nodeId: 0 })
      else hasFailed.value = true
    }
  }

  /** Asks anew also for what is being shown: so one sees who has come meanwhile. */
  function show(change: Partial<AttendanceViewState>, day = date.value) {
    Object.assign(view, change)
    date.value = day
    keepView(key, view)
    sheet.value = undefined
    return load()
  }

  let lastDay = today()
  onShow(() => {
    // What is kept belongs to the user and their company.
    if (key !== viewKey()) return replacePage('/pages/user/teamSign/attendance')
    // Whoever looked at today in the evening looks at today in the morning, too.
    const before = lastDay
    lastDay = today()
    return before !== lastDay && before.startsWith(date.value) ? show({}, lastDay.slice(0, date.value.length)) : load()
  })
  onPullDown(load)

  return {
    view, date, isExpanded, isCompany, places, loadPlaces, sheet, hasFailed, nodes, signDays, load, show,
    showMode(mode: AttendanceViewState['mode']) {
      if (mode !== view.mode) void show({ mode }, mode === 'month' ? date.value.slice(0, 7) : today())
    },
  }
}
