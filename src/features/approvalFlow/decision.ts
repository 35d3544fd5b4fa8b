import { listOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { sendFile } from '@/components/upload/sendFile'
import { showToast } from '@/kit/feedback'
import type { FirstGenFlowNode } from './olderFlow'

/** A request of the older kind in a batch, with the steps to fill for the next approver. */
export interface FirstGenBatchGroup {
  dayoff_id: Id
  department_name: string
  approval_user: FirstGenFlowNode[]
}

/** Who may come next. The decision names its requests by these groups: without any it would be one about nothing. */
export async function askGroups(ask: typeof api.dayoffBatchApprovalUser, ids: readonly Id[]) {
  const groups = listOf(await ask<FirstGenBatchGroup[]>({ id: ids }))
  if (groups.length) return groups.map(group => ({ ...group, approval_user: group.approval_user ?? [] }))
  showToast('审批流程加载失败，请重试')
  throw new Error('The server has not told who comes next')
}

/** What an approver has decided. */
export interface Decision {
  isAgreed: boolean
  remark: string
  /** The path of its picture; empty without one. */
  signature: string
}

/** A decision with who comes next, for requests of the older kind. */
export interface DecisionAndNext extends Decision {
  next: ({ dayoff_id: Id } & Record<string, unknown>)[]
}

/** As the server takes it about requests of the company's own flows. */
export interface TryDecision {
  list: { ID?: Id; id?: Id; try_recordid?: Id }[]
  status: 1 | 2
  reason: string
  xfileid?: Id
}

export const statusOf = ({ isAgreed }: Pick<Decision, 'isAgreed'>): 1 | 2 => (isAgreed ? 1 : 2)

/** What approvers of expenses say most. */
export const quickTags = ['同意', '手续合规', '需要采购']

/** Sends a signature. Where the server has kept none, the user has been told so, as with any other call. */
export async function uploadSignature(path: string): Promise<Id> {
  const reply = await sendFile(path, { url: api.uploadworklog(), field: 'file', token: 'query' }).result.catch(() => undefined)
  const id = reply?.answer?.data?.xfileid
  if (id) return id
  showToast('操作失败，请重试')
  throw new Error('The signature has not arrived')
}
