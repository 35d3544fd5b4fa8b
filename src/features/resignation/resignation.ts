import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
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

export const sendResignation = addOnce('离职申请', {
  toSend: (content: string, flow: ChosenFlow) => ({ content, ...flow }),
  send: api.postapplyquitV2,
  list: async () => (await isResignationPending() ? [{ id: 1 }] : []),
  isOnly: true,
})
