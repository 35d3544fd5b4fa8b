import type { Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { hoursText, minuteText } from '@/common/format'
import { statusOf } from '@/features/approvalFlow/decision'
import { peopleFields } from '@/features/approvalFlow/olderFlow'
import { flowKind, placeFact, placeOf, type FlowRequest } from '@/features/approvalFlow/requestKind'
import { isNew } from '@/features/approvalFlow/ticks'
import { openPage } from '@/kit/pages'
import type { OvertimeRow } from './overtime'

export interface Overtime extends FlowRequest, OvertimeRow {
  AddDate?: string
  Hour?: Numeric | null
  /** The place. */
  name?: string
  Remark?: string
  /** Of an older one: 1 while the viewer has to answer. */
  is_show_submit?: Numeric
}

export const spanFacts = ({ StartTime, EndTime, duration, Days }: Overtime) => ({
  开始时间: minuteText(StartTime),
  结束时间: minuteText(EndTime),
  加班时长: hoursText(duration ?? Days),
})

export const overtime = flowKind<Overtime>({
  name: '加班',
  code: 2,
  addedAt: ({ AddTime, AddDate }) => AddTime || AddDate,
  list: api.overtimeArvList,
  read: api.workovertimeApproval,
  send: api.orgTryRecordWorkStatus,
  withdraw: api.workovertimeRevoke,
  facts: (request, tab) => ({
    ...placeFact(request, request.name || placeOf(request) || undefined),
    ...spanFacts(request),
    加班原因及内容: request.Reason || undefined,
    审批意见: (tab && request.Remark) || undefined,
  }),
  main: '加班时长',
  open: ({ ID, try_recordid, ...request }, tab) => (isNew(request)
    ? openPage('/pages/user/approval/overtimeArvDetailv2', { params: { ID, try_recordid, isShowBtn: tab === 0 } })
    : openPage('/pages/user/approval/overtimeArvDetail', { id: ID })),
  own: { name: '加班申请', type: 2, dayOf: ({ StartTime }) => StartTime, facts: spanFacts },
  details: {
    summary: ({ duration, Days, Hour }) => `加班 ${hoursText(duration ?? Days ?? Hour)}`,
    times: ({ StartTime, EndTime }) => [StartTime, EndTime],
    facts: request => ({ 加班原因: request.Reason ?? '', ...placeFact(request, placeOf(request) || request.name || '') }),
    needsReason: true,
  },
  older: {
    read: api.workOverTimeOne,
    groups: api.v2WorkOverTimeBatchApprovalUser,
    decide: (_, { isAgreed, next, remark }) =>
      api.v2WorkOverTimeBatchSave({ status: Number(isAgreed), approval_data: next, remark }),
    decideOne: ({ ID, approval_record }, isAgreed, remark) =>
      api.workOverTimeModifyExamine({ id: ID, status: statusOf({ isAgreed }), remark, ...peopleFields(approval_record) }),
    mayDecide: ({ is_show_submit }) => Number(is_show_submit) === 1,
    startOf: ({ StartTime }) => StartTime,
    facts: request => ({
      申请人: request.applicant_name ?? '',
      项目名称: request.name ?? '',
      ...spanFacts(request),
      加班原因: request.Reason ?? '',
    }),
  },
})
