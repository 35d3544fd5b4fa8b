import { api } from '@/common/api'
import { minuteText } from '@/common/format'
import { statusOf } from '@/features/approvalFlow/decision'
import { flowKind, placeOf, type FlowRequest } from '@/features/approvalFlow/requestKind'
import { isPending } from '@/features/approvalFlow/requestStatus'
import { isNew } from '@/features/approvalFlow/ticks'
import { openPage } from '@/kit/pages'
import { settled, typeOf, type SignInCorrection } from './corrections'

export interface Correction extends FlowRequest, SignInCorrection {
  /** The place. */
  name?: string
}

const isWholeDay = (request: SignInCorrection) => typeOf(request) === 0
const kindText = (request: SignInCorrection) => (isWholeDay(request) ? '全天补卡' : '签退补卡')
const worksText = ({ workcontent }: SignInCorrection) => workcontent?.map(({ name }) => name).join('  ')

const timeFacts = (request: SignInCorrection) => ({
  开始时间: isWholeDay(request) ? minuteText(request.StartTime) : undefined,
  结束时间: minuteText(request.EndTime),
  补卡类型: kindText(request),
})

/** What an older one tells on its pages, besides who and where. */
export const olderFacts = (request: SignInCorrection) => ({
  ...timeFacts(request),
  补卡原因: request.Content ?? '',
  工作内容: worksText(request) ?? '',
  审批意见: request.manager_content || '无',
  审核人: request.username ?? '',
})

export const correction = flowKind<Correction>({
  name: '补卡',
  code: 14,
  settle: settled,
  addedAt: ({ AddTime }) => AddTime,
  list: api.signedmendExamine,
  read: api.signedmendApproval,
  send: api.orgTryRecordWorkStatus,
  withdraw: api.signedmendRevoke,
  facts: (request, tab) => ({
    [tab ? '签到地点' : '补卡地点']: request.proname || request.name || placeOf(request) || undefined,
    ...timeFacts(request),
    补卡原因: request.Content || undefined,
    工作内容: worksText(request) || undefined,
    审批意见: (tab && request.manager_content) || undefined,
  }),
  open: ({ ID, try_recordid, ...request }, tab) => (isNew(request)
    ? openPage('/pages/user/approval/patchArvDetailv2', { params: { ID, try_recordid, isShowBtn: tab === 0 } })
    : openPage('/pages/user/approval/patchArvDetail', { id: ID })),
  own: {
    name: '补卡申请',
    dayOf: ({ AddTime }) => AddTime,
    facts: request => ({ 补卡地点: request.proname ?? '', ...timeFacts(request) }),
  },
  details: {
    summary: kindText,
    times: request => [...isWholeDay(request) ? [request.StartTime] : [], request.EndTime],
    facts: request => ({
      补卡原因: request.Content ?? '',
      工作内容: worksText(request) || undefined,
      补卡地点: placeOf(request) || request.proname || '',
    }),
    needsReason: false,
  },
  older: {
    read: api.patchDetail,
    decide: (requests, decision) => (requests.length === 1
      ? api.patchArv({ id: requests[0]!.ID, status: statusOf(decision), response: decision.remark })
      : api.batchsignedMend({ id: requests.map(({ ID }) => ID), status: statusOf(decision), remark: decision.remark })),
    decideOne: ({ ID }, isAgreed, response) => api.patchArv({ id: ID, status: statusOf({ isAgreed }), response }),
    mayDecide: isPending,
    startOf: ({ StartTime }) => StartTime,
    facts: request => ({ 申请人: request.applicant_name ?? '', 项目名称: request.proname ?? '', ...olderFacts(request) }),
  },
})
