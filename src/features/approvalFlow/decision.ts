import { api } from '@/common/api'
import { sendFile } from '@/components/upload/sendFile'
import type { FirstGenFlowNode } from './olderFlow'

type Id = number | string

/** A request of the older kind in a batch, with the steps to fill for the next approver. */
export interface FirstGenBatchGroup {
  dayoff_id: Id
  department_name: string
  approval_user: FirstGenFlowNode[]
}

/** What an approver has decided. */
export interface ApprovalDecision {
  /** 1 agree; 0 or 2 reject. */
  type: number
  remark: string
  approval_data: ({ dayoff_id: Id } & Record<string, unknown>)[]
  /** Path of the picture; empty without one. */
  batchSignature: string
}

/** The same for requests of the company's own flows. */
export interface TryDecision {
  list: { ID?: Id; id?: Id; try_recordid?: Id }[]
  status: 1 | 2
  reason: string
  xfileid?: Id
}

export const statusOf = (type: number): 1 | 2 => (type === 1 ? 1 : 2)

/** Sends a signature; fails when the server has kept none. */
export async function uploadSignature(path: string): Promise<Id> {
  const { answer } = await sendFile(path, { url: api.uploadworklog(), field: 'file' }).result
  const id = answer?.data?.xfileid
  if (!id) throw new Error('操作失败，请重试')
  return id
}
