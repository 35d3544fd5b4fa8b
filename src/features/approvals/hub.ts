import { recordOf, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { setBadgeNumber } from '@/common/badge'
import { ownApprover } from '@/features/approvalFlow/approver'
import { storage } from '@/kit/storage'

/** How many requests of each kind wait for the user. */
export type ApprovalCounts = Partial<Record<string, Numeric>>

/** Where the count of an entry stands, by the entry's name. */
const approvalFieldMap: Record<string, string> = {
  签到异常审批: 'signed_count',
  请假审批: 'dayoff_count',
  加班审批: 'workovertime_count',
  补卡审批: 'signedmend_count',
  费用审批: 'approval_count',
  财务费用审批: 'accountant_count',
  工资审批: 'salary_count',
  奖金审批: 'awardpay_count',
  人员审批: 'user_count',
  公告审批: 'notice_count',
  员工打卡审批: 'signed_labourer_record_count',
  销假审批: 'cancel_leave_total',
}

export function countText(name: string, counts: ApprovalCounts) {
  const field = Object.hasOwn(approvalFieldMap, name) ? approvalFieldMap[name]! : ''
  return Number(counts[field]) ? `（${counts[field]}条待审批）` : ''
}

/** The newest counts; the app's badge follows them. */
export async function readCounts() {
  const counts = recordOf(await api.examinelist<ApprovalCounts>(ownApprover()))
  storage.set('arvNum', counts.count ?? 0)
  setBadgeNumber()
  return counts
}
