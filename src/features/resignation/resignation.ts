import { api } from '@/common/api'
import { addOnce } from '@/common/saving'
import type { ChosenFlow } from '@/features/approvalFlow/tryFlow'

const PENDING = '您已申请过离职，请等待审核'

/** Whether an application waits already. The server may say so as an answer or as a refusal; any other failure is one. */
export async function isResignationPending() {
  try {
    const { message } = await api.getdimissioncount()
    return message === PENDING
  } catch (reason) {
    if (reason === PENDING) return true
    throw reason
  }
}

export const sendResignation = addOnce(
  (content: string, flow: ChosenFlow) => api.postapplyquitV2({ content, ...flow }), isResignationPending,
)
