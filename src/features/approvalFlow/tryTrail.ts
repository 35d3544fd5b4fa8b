import { m } from '@/common/m'
import { approverTitle, type FlowRow } from './flowRow'
import { requestStatus } from './requestStatus'

const TryTrailMark = { applicant: 0, approver: 1, copies: 2 } as const

interface TrailPerson {
  name?: string
  position?: string
}

/** A row of the trail of a request that was sent. */
export interface TryTrailItem {
  mark: number
  u_name?: string
  position?: string
  is_resign?: number | boolean
  share_name?: string
  status?: number
  /** In place of the status's own text. */
  status_text?: string
  time?: string
  /** The address of the signature. */
  xfiles_url?: string
  reason?: string
  send_list?: TrailPerson[] | null
}

/** A step as the server tells it. */
export interface TrailStep extends Partial<TryTrailItem> {
  is_ask?: number
  is_end?: number
  is_send?: number
  /** In Unix seconds, 0 while nothing has happened. */
  node_time?: number
}

/** The rows that `ApprovalProcessStatusv2` shows of the `approval` list of a request. */
export const toTrailRows = (approval?: TrailStep[] | null): TryTrailItem[] => (approval ?? [])
  .filter(step => !Number(step.is_end))
  .flatMap(step => {
    const seconds = Number(step.node_time)
    const row = {
      mark: Number(step.is_ask) === 1 ? TryTrailMark.applicant : TryTrailMark.approver,
      time: seconds ? m.unix(seconds).format('YYYY-MM-DD HH:mm') : '',
      ...step,
    }
    const { send_list } = step
    return Number(step.is_send) && send_list?.length ? [row, { mark: TryTrailMark.copies, send_list }] : row
  })

export function rowOfTrail(item: TryTrailItem): FlowRow {
  const { mark, u_name: name, position, is_resign, status, status_text, time, xfiles_url, reason } = item
  if (mark === TryTrailMark.copies) return { title: '抄送人', people: item.send_list ?? [] }
  const { step, color } = requestStatus(status)
  return {
    title: mark === TryTrailMark.applicant ? '申请人' : approverTitle(item),
    people: [{ name, position, hasLeft: Boolean(Number(is_resign)) }],
    time,
    status: mark === TryTrailMark.applicant ? undefined : { text: status_text || step, color },
    signature: xfiles_url || undefined,
    remark: reason && `审批意见：${reason}`,
  }
}
