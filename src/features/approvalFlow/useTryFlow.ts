import { onScopeDispose, shallowReactive, watchEffect } from 'vue'
import type { Id } from '@/common/answers'
import { busy } from '@/common/busy'
import { latest } from '@/common/latest'
import { p } from '@/common/p'
import { ownPost } from '@/features/account/userRecord'
import { onShowRefresh, usePage } from '@/kit/pages'
import { ApprovalFlowType, foldFlow, missingChoice, previewFlow, type Applicant, type ChosenFlow, type TryFlowNode } from './tryFlow'

type Preview = Awaited<ReturnType<typeof previewFlow>>
export type TryFlow = ReturnType<typeof useTryFlow>

const nothing = {
  list: [] as TryFlowNode[],
  tryFlowid: '' as Id,
  identityDesc: '',
  personInfo: {} as Applicant,
  hasFailed: false,
  /** The company has set none up. */
  isMissing: false,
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
  const flow = shallowReactive({
    ...nothing,
    isLoading: false,
    /** How often the user has been told to choose somebody first. */
    reminders: 0,
    load,
    choose,
    toSend,
  })
  const previews = latest()
  let loading = Promise.resolve()

  function load() {
    const isCurrent = previews.start()
    taken = ''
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
    flow.personInfo = personInfo
    take(answer)
    if (!answer.list.length) p.t('无审批流程，请联系管理人员配置审批流程', 'none', 3000)
  }

  /** A cancellation is held back by a flow without nodes, all others by one that doesn't exist. */
  const isMissing = ({ list, tryFlowid }: Preview) => !(type === ApprovalFlowType.leaveCancellation ? list.length : tryFlowid)

  /** Requests of another size often take the same way. */
  const wayOf = (answer: Preview) => JSON.stringify([{ ...flow.personInfo, day: 0, sum_type: 0 }, answer])

  let taken = ''
  /** Holds again when a corrected date or amount leads back to its way. */
  let chosen = { way: '', list: nothing.list }

  function take(answer: Preview) {
    taken = wayOf(answer)
    Object.assign(flow, answer, { isMissing: isMissing(answer) }, chosen.way === taken && { list: chosen.list })
  }

  /** A refused request may mean that the company has changed the flow. Unless it has, what was chosen stays. */
  async function lookAgain() {
    if (!taken || flow.isLoading) return
    const isCurrent = previews.current()
    const answer = await previewFlow(type, flow.personInfo)
    if (isCurrent() && wayOf(answer) !== taken) take(answer)
  }

  /** Takes the nodes with the people whom the user has chosen. */
  function choose(list: TryFlowNode[]) {
    flow.list = list
    chosen = { way: taken, list }
  }

  /** What the request sends; nothing when the user has yet to choose, and has been told so, or has left the form. */
  async function toSend(): Promise<ChosenFlow | undefined> {
    // The connection may be back, or the company may have set a flow up meanwhile.
    if (flow.hasFailed || flow.isMissing) load()
    while (flow.isLoading && isOnTop()) await busy(loading)
    // Whoever refused, or found no network, has told the user.
    if (!isOnTop() || flow.hasFailed) return
    const approval = foldFlow(flow.list)
    const fault = isMissing(flow) ? '无审批流程' : missingChoice(approval)
    if (!fault) return { try_flowid: flow.tryFlowid, approval }
    p.t(fault)
    flow.reminders++
  }

  watchEffect(load)
  onShowRefresh(lookAgain)
  onScopeDispose(previews.drop)
  return flow
}
