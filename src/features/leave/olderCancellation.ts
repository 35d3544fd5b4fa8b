import { addOnce } from '@/common/addOnce'
import { listOf, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { openPage } from '@/kit/pages'

interface PreparationAnswer {
  /** Dates that can no longer be chosen. */
  cancel_leave_date?: string[] | null
  /** Notes on dates; a list holds none. */
  cancel_leave_date_tag?: Record<string, string> | string[] | null
  examine?: { id: Id; name: string }[] | null
  dayoff_type_id?: Id
}

export async function prepareCancellation(dayoff_id: Id) {
  const answer = recordOf(await api.v2AppDayoffAbsenceInfo<PreparationAnswer>({ dayoff_id }))
  const { cancel_leave_date: blocked, cancel_leave_date_tag: notes, examine: approvers, dayoff_type_id: typeId } = answer
  return { blocked: blocked ?? [], notes: Array.isArray(notes) ? {} : notes ?? {}, approvers: approvers ?? [], typeId }
}

export type Preparation = Awaited<ReturnType<typeof prepareCancellation>>

interface Range {
  from: string
  to: string
}

/** What is wrong with the part of a leave that somebody hands back, and for how long that is said. */
export function rangeFault({ from, to }: Range, leave: Range, blocked: readonly string[]) {
  const faults: [isWrong: boolean, text: string, duration: number][] = [
    [!from || !to, '请选择销假日期', 1500],
    [to < from, '结束日期不可小于开始日期', 2500],
    [to === from, '结束日期不可等于开始日期', 2500],
    [from < leave.from, '销假开始日期不可小于请假开始日期', 3000],
    [to > leave.to, '销假结束日期不可大于请假结束日期', 3000],
    [blocked.some(date => date >= from.slice(0, 10) && date <= to.slice(0, 10)), '所选日期已销假', 3000],
  ]
  return faults.find(([isWrong]) => isWrong)
}

export const sendOlderCancellation = addOnce('销假', {
  toSend: (id: Id, { from, to }: Range, { typeId, approvers }: Preparation) => ({
    dayoff_id: Number(id),
    dayoff_type: typeId,
    leave_start_time: from,
    leave_end_time: to,
    approve_user_id: approvers.map(({ id }) => id),
  }),
  send: api.v2AppDayoffAbsenceStore,
  list: ({ dayoff_id }) => listOlderCancellations(dayoff_id),
  showsEnough: true,
  open: (_, { dayoff_id: id }) => openPage('/pages/user/leave/leaveCirculation', { id }),
})

interface CancellationStep {
  approve_user_position?: string
  approve_user_name?: string
  status: Numeric
  /** 1 for the step that waits now. */
  cur_step?: Numeric
  reason?: string
  time?: string
  signature_thumb_url?: string
}

interface CancellationRecord {
  cancel_range_time: string
  approve_leader?: CancellationStep[]
}

export const listOlderCancellations = async (dayoff_id?: Id) =>
  listOf(await api.v2AppDayoffLeaveRecord<CancellationRecord[]>({ dayoff_id }))

export function stepText({ status, cur_step }: CancellationStep) {
  if (Number(status) === 0 && Number(cur_step) === 1) return '（审批中）'
  if (Number(status) === 1) return '（已通过）'
  if (Number(status) === 2) return '（已拒绝）'
  return Number(cur_step) === 0 ? '' : '（已驳回）'
}
