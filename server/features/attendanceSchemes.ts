import type { Feature } from '../feature'
import type { State } from '../state'
import { topNode, upwards } from './organisation'
import { companyOf, mainSeat, type Person } from './people'

declare module '../state' {
  interface State { schemes: AttendanceScheme[] }
}

/** The attendance rule of a node and of everything below it, in the server's own words. */
interface AttendanceScheme {
  id: number
  nodeId: number
  /** 0 fixed shift, 1 free shift. */
  worktype: 0 | 1
  /** Hours that count as one work day. */
  hour: number
  /** Work weekdays, 1 Monday to 7 Sunday. */
  days: number[]
  auto_holiday: 0 | 1
  starttime: string
  endtime: string
  reststarttime: string
  restendtime: string
  late_time: number | ''
  absent_time: number | ''
  no_sign_out_notify: 0 | 1
  notify_time: string
}

export const attendanceSchemes: Feature = {
  tables: ['schemes'],

  seed(state, { headquarters, siteOffice }) {
    const scheme = {
      worktype: 0,
      auto_holiday: 1,
      late_time: 15,
      absent_time: 4,
      no_sign_out_notify: 1,
      notify_time: '21:00',
    } as const
    state.add(state.schemes, {
      ...scheme,
      nodeId: headquarters.id,
      hour: 8,
      days: [1, 2, 3, 4, 5],
      starttime: '08:30:00',
      endtime: '17:30:00',
      reststarttime: '12:00:00',
      restendtime: '13:00:00',
    })
    state.add(state.schemes, {
      ...scheme,
      nodeId: siteOffice.id,
      auto_holiday: 0,
      hour: 9,
      days: [1, 2, 3, 4, 5, 6],
      starttime: '07:00:00',
      endtime: '17:30:00',
      reststarttime: '11:30:00',
      restendtime: '13:00:00',
    })
  },
}

/** A node without a scheme of its own follows the nearest one above it. */
export function schemeAt(state: State, nodeId = 0) {
  for (const { id } of upwards(state, nodeId)) {
    const scheme = state.schemes.find(scheme => scheme.nodeId === id)
    if (scheme) return scheme
  }
}

/** A project without a tree, or without any scheme in it, follows its company. */
export const schemeOf = (state: State, person: Person) =>
  schemeAt(state, mainSeat(state, person).nodeId) ?? schemeAt(state, topNode(state, companyOf(state, person).id)?.id)
