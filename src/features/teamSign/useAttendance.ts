import { reactive, ref, shallowRef, watch } from 'vue'
import { today } from '@/common/format'
import { onNewDay } from '@/common/newDay'
import { useRecord } from '@/common/useRecord'
import { TransportError } from '@/kit/http'
import { onPullDown, onShow, replacePage } from '@/kit/pages'
import { storage } from '@/kit/storage'
import {
  isCompanyIdentity, keepView, listPlaces, readAttendance, readView, viewKey, type AttendanceNodeOption, type AttendanceViewState,
} from './attendance'
import { thisMonth } from './calendar'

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

  const { record: sheet, hasFailed, load } = useRecord(
    () => readAttendance(view, date.value).catch((reason: unknown) => {
      // The department may be gone; an answer that got lost says nothing of it.
      if (view.nodeId && !(reason instanceof TransportError)) void show({ nodeId: 0 })
      throw reason
    }),
    { reloads: 'shown', query: () => [view, date.value] },
  )

  const nodes = shallowRef<AttendanceNodeOption[]>([])
  watch(() => [view.scope, view.projectId].join(), () => { nodes.value = [] })
  /** They stay while one moves within their month. */
  const signDays = shallowRef<string[]>([])
  watch(() => [view.scope, view.projectId, view.nodeId, date.value.slice(0, 7)].join(), () => { signDays.value = [] })
  watch(sheet, loaded => {
    if (!loaded) return
    nodes.value = loaded.nodes
    signDays.value = loaded.signDays
    // A department of the user's other identity hides everybody here, and nothing would tell why.
    const isOffered = !view.nodeId || loaded.nodes.some(({ node_id }) => node_id === view.nodeId)
    if (view.scope === 'team' && !isOffered) void show({ nodeId: 0 })
  })

  /** Asks anew also for what is being shown: so one sees who has come meanwhile. */
  function show(change: Partial<AttendanceViewState>, day = date.value) {
    Object.assign(view, change)
    date.value = day
    keepView(key, view)
    return load()
  }

  // What is kept belongs to the user and their company.
  onShow(() => { if (key !== viewKey()) return replacePage('/pages/user/teamSign/attendance') })
  // Whoever looked at today in the evening looks at today in the morning, too.
  onNewDay(before => { if (before.startsWith(date.value)) date.value = today().slice(0, date.value.length) })
  onPullDown(() => load())

  return {
    view, date, isExpanded, isCompany, places, loadPlaces, sheet, hasFailed, nodes, signDays, load, show,
    showMode(mode: AttendanceViewState['mode']) {
      if (mode !== view.mode) void show({ mode }, mode === 'month' ? date.value.slice(0, 7) : today())
    },
  }
}
