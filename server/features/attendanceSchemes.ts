import type { Feature } from '../feature'
import { one, type State } from '../state'
import { topNode } from './organisation'
import { companyOf, type Person } from './people'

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

/** A node without a scheme of its own follows the nearest one above it, a project without a tree follows its company. */
export function schemeOf(state: State, person: Person): AttendanceScheme | undefined {
  const schemeAt = (nodeId?: number): AttendanceScheme | undefined => nodeId
    ? state.schemes.find(scheme => scheme.nodeId === nodeId) ?? schemeAt(one(state.nodes, nodeId).parentId)
    : undefined
  return schemeAt(person.nodeId) ?? schemeAt(topNode(state, companyOf(state, person).id)?.id)
}
