import { post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import type { State } from '../../state'
import { companyOf, mainSeat, type Person } from '../account/people'
import { topNode, upwards } from './organisation'
import { nodeToChange } from './rights'

declare module '../../state' {
  interface State { schemes: AttendanceScheme[] }
}

/** The attendance rule of a node and of everything below it, in the server's own words. */
interface AttendanceScheme {
  id: number
  nodeId: number
  /** 0 fixed shift, 1 free shift; 2 is an older kind of fixed shift. */
  worktype: 0 | 1 | 2
  /** Hours that count as one work day; nothing while a fixed shift has no times. */
  hour: number | null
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
  operations: [
    post('v5/attendance/node-info', call => {
      const { state, params } = call
      const node = placeOf(call)
      const scheme = params.number('resolve_inherit', 0)
        ? schemeAt(state, node.id, node.companyId)
        : state.schemes.find(({ nodeId }) => nodeId === node.id)
      return scheme && { ...scheme, inherit_source: scheme.nodeId === node.id ? null : scheme.nodeId }
    }),

    post('v5/attendance/node-save', call => {
      const { state, params } = call
      const { id: nodeId } = placeOf(call)
      const time = (name: string) => (params.has(name) ? `${params.text(name)}:00` : '')
      const limit = (name: string) => (params.has(name) ? params.number(name) : '')
      const flag = (name: string) => (params.number(name) ? 1 : 0)
      const scheme: Omit<AttendanceScheme, 'id'> = {
        nodeId,
        worktype: params.number('worktype') as AttendanceScheme['worktype'],
        hour: params.has('hour') ? params.number('hour') : null,
        days: params.list('days'),
        auto_holiday: flag('auto_holiday'),
        starttime: time('starttime'),
        endtime: time('endtime'),
        reststarttime: time('reststarttime'),
        restendtime: time('restendtime'),
        late_time: limit('late_time'),
        absent_time: limit('absent_time'),
        no_sign_out_notify: flag('no_sign_out_notify'),
        notify_time: params.text('notify_time', ''),
      }
      dropScheme(state, nodeId)
      state.add(state.schemes, scheme)
    }),

    post('v5/attendance/node-delete', call => dropScheme(call.state, placeOf(call).id)),
  ],
}

function placeOf(call: MemberCall) {
  const node = nodeToChange(call, call.params.number('node_id'))
  if (call.params.number('project_id') !== node.projectId) throw new Refusal('项目不符')
  return node
}

function dropScheme(state: State, node: number) {
  state.schemes = state.schemes.filter(({ nodeId }) => nodeId !== node)
}

/**
 * A node without a scheme of its own follows the nearest one above it; a project without a tree, or without any scheme in
 * it, follows its company.
 */
function schemeAt(state: State, nodeId: number, companyId: number) {
  for (const { id } of [...upwards(state, nodeId), ...upwards(state, topNode(state, companyId)?.id ?? 0)]) {
    const scheme = state.schemes.find(scheme => scheme.nodeId === id)
    if (scheme) return scheme
  }
}

export const schemeOf = (state: State, person: Person) =>
  schemeAt(state, mainSeat(state, person).nodeId, companyOf(state, person).id)

/** The hours of somebody's whole day of work. */
export const dailyHours = (state: State, person: Person) => schemeOf(state, person)?.hour ?? 8

/** Hours of leave or overtime as whole days of somebody's work, and what is left. */
export function inWorkDays(state: State, person: Person, hours: number) {
  const full = Math.round(dailyHours(state, person) * 60)
  const minutes = Math.round(hours * 60)
  return { day: Math.floor(minutes / full), hour: Math.round(minutes % full / 0.6) / 100 }
}
