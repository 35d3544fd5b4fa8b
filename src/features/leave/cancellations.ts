import { rowsOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { approverParams, type ArvQuery } from '@/features/approvalFlow/approver'
import { statusOf, uploadSignature, type Decision, type TryDecision } from '@/features/approvalFlow/decision'
import { isNew, type Tickable } from '@/features/approvalFlow/ticks'

/** Somebody who wants to end a leave early. */
export interface CancellationRow extends Tickable {
  id: Id
  name?: string
  addtime?: string
  leave_type?: string
  absence_range_time?: string
  leave_range_time?: string
  reason?: string
  signature_thumb_url?: string
  try_recordid?: Id
}

/** From when to when, each in a line of its own. */
export const inTwoLines = (range = '') => range.replace(' 至 ', ' 至\n')

const KIND = 4

/** A message names the one that it is about; it is listed among those that wait. */
export async function listCancellations({ tab: type, ...query }: ArvQuery, projectId?: Id, id?: Id) {
  const params = { ...query, type, ...approverParams(projectId), id: type ? '' : id, new_type: KIND }
  return rowsOf(await api.v2AppDayoffLeaveRecordList<CancellationRow[]>(params))
}

/** Whoever agrees signs. */
export async function decideCancellations(rows: readonly CancellationRow[], decision: Decision) {
  const { isAgreed, remark: reason, signature } = decision
  const xfileid = isAgreed ? await uploadSignature(signature) : undefined
  const status = statusOf(decision)
  if (!rows.some(isNew)) {
    return api.v2AppDayoffBatchLeaveRecordSave({ id: rows.map(({ id }) => id), status, reason, remark: reason, xfileid: xfileid ?? '' })
  }
  const list = rows.map(({ id, try_recordid }) => ({ ID: id, try_recordid }))
  return api.orgTryRecordMeltStatus({ list, status, reason, ...(xfileid && { xfileid }) } satisfies TryDecision)
}
