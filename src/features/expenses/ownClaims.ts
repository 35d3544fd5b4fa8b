import { rowsOf, type Id, type Numeric, type PageQuery } from '@/common/answers'
import { api } from '@/common/api'
import { ownPlace } from '@/features/account/userRecord'
import type { FlowRequest, OwnKind } from '@/features/approvalFlow/requestKind'
import { isNew } from '@/features/approvalFlow/ticks'
import { ApprovalFlowType } from '@/features/approvalFlow/tryFlow'
import { openPage } from '@/kit/pages'

/** A claim in the history of whoever has made it. */
export interface OwnClaim extends FlowRequest {
  addtime?: string
  proname?: string
  typename?: string
  total?: Numeric
}

export async function listOwnClaims(query: { search: string } & PageQuery) {
  const { rows, count } = rowsOf(await api.expenselist<(Omit<OwnClaim, 'ID'> & { id: Id })[]>({ ...query, ...ownPlace() }))
  return { rows: rows.map((row): OwnClaim => ({ ...row, ID: row.id })), count }
}

export const ownClaim: OwnKind<OwnClaim> = {
  main: '费用金额',
  name: '申请',
  addedAt: ({ addtime }) => addtime,
  withdraw: ({ ID: id, try_recordid }) => api.expenseRevoke({ id, try_recordid }),
  own: {
    name: '费用申请',
    type: ApprovalFlowType.expense,
    dayOf: ({ addtime }) => addtime,
    facts: ({ category, proname, typename, total }) => ({
      [Number(category) === 2 ? '项目名称' : '企业名称']: proname ?? '',
      费用类别: typename ?? '',
      费用金额: `${total ?? '--'}元`,
    }),
  },
}

/** Claims of the older kind have a page of their own. */
export const openClaim = ({ ID: id, try_recordid, ...claim }: OwnClaim) => (isNew(claim)
  ? openPage('/pages/user/approval/costArvDetailv2', { params: { id, try_recordid, isApplyUser: true } })
  : openPage('/pages/cost/costHisDetail', { id, costType: 1 }))
