import type { Id, Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { minuteText, spanText } from '@/common/format'
import { peopleFields } from '@/features/approvalFlow/olderFlow'
import { flowKind, placeFact, placeOf, type FlowRequest } from '@/features/approvalFlow/requestKind'
import { isNew } from '@/features/approvalFlow/ticks'
import { openPage } from '@/kit/pages'
import type { LeaveRow } from './leaveForm'

/** The older operations have names of their own. */
export interface Leave extends FlowRequest, LeaveRow {
  dayofftypename?: string
  endDate?: string
  exid?: Id
  /** Of an older one: null while the viewer has to answer. */
  Answer?: unknown
  managername?: string
  /** 1: part of it can be handed back. */
  is_show_leave?: Numeric
}

const shown = (value?: Numeric | null) => (Number(value) ? value : undefined)

const spanFacts = ({ type_name, dayofftypename, StartDate, EndDate, endDate, Day, Hour, field }: Leave) => ({
  请假类型: type_name || dayofftypename || '',
  开始时间: minuteText(StartDate),
  结束时间: minuteText(EndDate ?? endDate),
  请假时长: spanText(Day, Hour, field === '日历天' ? field : '天'),
})
const facts = (leave: Leave) => ({ ...spanFacts(leave), 请假原因: leave.Content ?? '' })

export const leave = flowKind<Leave>({
  name: '请假',
  code: 1,
  addedAt: ({ AddDate }) => AddDate,
  list: api.v2dayoffexaminelist,
  read: api.orgTryRecordApproval,
  send: api.orgTryRecordStatus,
  withdraw: api.dayoffRevoke,
  needsRemark: () => true,
  facts,
  main: '请假时长',
  open: ({ ID, try_recordid, ...request }) => (isNew(request)
    ? openPage('/pages/user/approval/leaveArvDetailv2', { params: { ID, try_recordid } })
    : openPage('/pages/user/approval/leaveArvDetail', { id: ID })),
  own: { name: '请假', type: 1, dayOf: ({ StartDate }) => StartDate, facts: spanFacts },
  details: {
    summary: ({ type_name, Day, Hour }) =>
      [type_name, shown(Day) && `${Day}天`, shown(Hour) && `${Hour}小时`].filter(Boolean).join(' '),
    times: ({ StartDate, EndDate }) => [StartDate, EndDate],
    facts: request => ({ 请假原因: request.Content ?? '', ...placeFact(request, placeOf(request) ?? '') }),
    needsReason: true,
  },
  older: {
    read: api.dayoffOne,
    groups: api.dayoffBatchApprovalUser,
    decide: (_, { isAgreed, next, remark }) => api.dayoffBatch({ type: Number(isAgreed), approval_data: next, reason: remark }),
    decideOne: ({ exid, approval_record }, isAgreed, response) =>
      api.dayoffModifyExamine({ id: exid, answer: Number(isAgreed), response, ...peopleFields(approval_record) }),
    mayDecide: ({ Answer, status }) => Answer === null && Number(status) !== 3,
    startOf: ({ StartDate }) => StartDate,
    facts: request => ({ 申请人: request.applicant_name ?? '', ...facts(request) }),
  },
})
