import { onScopeDispose, shallowReactive, watchEffect } from 'vue'
import { busy } from '@/common/busy'
import { latest } from '@/common/latest'
import { p } from '@/common/p'
import { ownPost } from '@/features/account/userRecord'
import { usePage } from '@/kit/pages'
import { ApprovalFlowType, foldFlow, missingChoice, previewFlow, type Applicant, type ChosenFlow, type TryFlowNode } from './tryFlow'

export type TryFlow = ReturnType<typeof useTryFlow>

const nothing = {
  list: [] as TryFlowNode[],
  tryFlowid: '' as number | string,
  identityDesc: '',
  personInfo: {} as Applicant,
  hasFailed: false,
}

/**
 * The way that the request of a form will take, for its `RequestFlow`. It is asked for again when what `applicant` reads
 * of the form changes; while that isn't complete, `applicant` gives nothing.
 *
 *     const flow = useTryFlow(ApprovalFlowType.leave, () => form.days > 0 && { ...ownPost(), day: form.days })
 */
export function useTryFlow(
  type: ApprovalFlowType,
  applicant: () => Applicant | false | Promise<Applicant | false> = ownPost,
) {
  const { isOnTop } = usePage()
  const flow = shallowReactive({ ...nothing, isLoading: false, load, choose, fold })
  const previews = latest()
  let loading = Promise.resolve()

  function load() {
    const isCurrent = previews.start()
    // What was chosen along another way must not be sent along this one.
    Object.assign(flow, nothing, { isLoading: true })
    loading = preview(isCurrent).catch(() => {
      // The user has been told why.
      if (isCurrent()) flow.hasFailed = true
    }).finally(() => {
      if (isCurrent()) flow.isLoading = false
    })
  }

  async function preview(isCurrent: () => boolean) {
    const personInfo = await applicant()
    if (!personInfo) return
    const answer = await previewFlow(type, personInfo)
    if (!isCurrent()) return
    Object.assign(flow, answer, { personInfo })
    if (!answer.list.length) p.t('无审批流程，请联系管理人员配置审批流程', 'none', 3000)
  }

  /** Takes the nodes with the people whom the user has chosen. */
  function choose(list: TryFlowNode[]) {
    flow.list = list
  }

  /** What the request sends; nothing when the user has yet to choose, and has been told so, or has left the form. */
  async function fold(): Promise<ChosenFlow | undefined> {
    // The connection may be back.
    if (flow.hasFailed) load()
    while (flow.isLoading && isOnTop()) await busy(loading)
    if (!isOnTop()) return
    const approval = foldFlow(flow.list)
    // A cancellation is held back by a flow without nodes, all others by one that doesn't exist.
    const hasFlow = type === ApprovalFlowType.leaveCancellation ? approval.length : flow.tryFlowid
    const fault = hasFlow ? missingChoice(approval) : '无审批流程'
    if (!fault) return { try_flowid: flow.tryFlowid, approval }
    p.t(fault)
  }

  watchEffect(load)
  onScopeDispose(previews.drop)
  return flow
}
