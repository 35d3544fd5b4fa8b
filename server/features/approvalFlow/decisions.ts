/*
 * Shows requests with their trail and carries out what approvers and applicants decide about them.
 * Each call first finds its request, then checks that it concerns the caller or is theirs to act
 * on, and only then changes something. `stepInTurn` is the hinge: it gives the step that waits for
 * a decision, or nothing once the approval is over. The three status operations share `decide`.
 */
import dayjs from 'dayjs'
import { post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { isEmployed, mainSeat, userOf } from '../account/people'
import { decideStep, moveOn, mustBeUntouched, mustConcern, rowOf, stepInTurn, type Request } from './requests'

/** What approvers and applicants do with requests, whatever these are about. */
export const decisions: Feature = {
  operations: [
    post('v5/org-try-record/approval', showRequest),
    post('v5/org-try-record/status', decide),
    post('v5/org-try-record/work-status', decide),
    post('v5/org-try-record/melt-status', decide),

    post('v5/org-try-record/remind', call => {
      const { state, person } = call
      const request = namedRequest(call)
      if (request.applicantId !== person.id) throw new Refusal('只能操作自己的申请')
      if (!stepInTurn(request)) throw new Refusal('该申请已审批完毕')
      moveOn(state, request)
    }),
  ],
}

/** Whoever saw it before it was changed finds it as it is now. */
export function namedRequest({ state, params }: MemberCall) {
  // The first name present wins, in this order; `try_recordid` counts only when none of them is
  // sent.
  const name = ['ID', 'id', 'service_id'].find(name => params.has(name))
  if (name) return one(state.requests, params.number(name))
  const request = state.requests.find(({ recordId }) => recordId === params.number('try_recordid'))
  if (!request) throw new Refusal('记录不存在')
  return request
}

/**
 * Looks up by record alone, unlike `namedRequest`, so that nobody decides on a version that has
 * since been replaced.
 */
function requestToDecide(state: State, recordId: number) {
  const request = state.requests.find(request => request.recordId === recordId)
  if (!request) throw new Refusal('该申请已被修改，请重新查看')
  return request
}

export function withdraw(call: MemberCall) {
  const request = namedRequest(call)
  mustBeUntouched(request, call.person)
  // Only marks the request, which stays in the list and can still be shown.
  request.isWithdrawn = true
}

/** Decides about one or several requests; about none, when one of them isn't the caller's to decide. */
export function decide({ state, person, params }: MemberCall) {
  const status = params.number('status')
  if (status !== 1 && status !== 2) throw new Refusal('请选择同意或拒绝')
  // One signature serves all requests of the call, and it is optional.
  const signature = params.has('xfileid') ? one(state.files, params.number('xfileid')).url : undefined

  // Checks the whole list before the loop below decides anything. If the third of three requests
  // is somebody else's turn, the first two stay undecided as well.
  const turns = params.list<{ try_recordid: number }>('list').map(({ try_recordid }) => {
    const request = requestToDecide(state, Number(try_recordid))
    const step = stepInTurn(request)
    if (!step) throw new Refusal('该申请已审批完毕')
    if (step.approverId !== person.id) throw new Refusal('该申请不由您审批')
    return { request, step }
  })
  for (const { request, step } of turns) {
    decideStep(state, request, step, { isAgreed: status === 1, reason: params.text('reason', ''), signature })
  }
}

export function showRequest(call: MemberCall) {
  const { state, person, params } = call
  const request = namedRequest(call)
  mustConcern(person, request)
  const approval = trailOf(state, request)
  // The people approvals ask for the trail alone, and call a step with the status 3 withdrawn: one that is still to come isn't.
  if (params.has('service_id')) {
    // With the first of three steps agreed, the trail reads 1, 0, 3 and goes out as 1, 0, 0. Once
    // no step is in turn, a 3 stays. The entries for the applicant and the end have no status and
    // pass unchanged.
    const isOpen = Boolean(stepInTurn(request))
    return { list: approval.map(step => (isOpen && 'status' in step && step.status === 3 ? { ...step, status: 0 } : step)) }
  }
  // Without a step in turn the comparison is with undefined, so a finished request gives 0 for
  // everybody.
  return { ...rowOf(state, request), is_now: stepInTurn(request)?.approverId === person.id ? 1 : 0, approval }
}

/**
 * Builds the trail from the applicant through the steps in their order to the closing entry. It is
 * worked out anew from the request each time, so names and positions are today's, not those at the
 * time of the decision.
 */
export function trailOf(state: State, request: Request) {
  const named = (personId: number) => {
    const person = one(state.persons, personId)
    // People who have left stay in the trail and are only marked with 1.
    return { name: userOf(state, person).name, position: mainSeat(state, person).position, is_resign: isEmployed(state, person) ? 0 : 1 }
  }
  // Same person under the key `u_name`, with the time in Unix seconds, or 0 while nothing has been
  // decided.
  const acting = (personId: number, at?: string) => {
    const { name, ...rest } = named(personId)
    return { u_name: name, ...rest, node_time: at ? dayjs(at).unix() : 0 }
  }
  // Compared by identity below, so it has to be the very object from `request.steps`. Undecided
  // steps other than this one get 3, with a text that tells whether the approval still runs.
  const now = stepInTurn(request)

  return [
    { is_ask: 1, ...acting(request.applicantId, request.askedAt) },
    ...request.steps.map(step => ({
      ...acting(step.approverId, step.decision?.at),
      share_name: step.name,
      ...(step.decision
        ? { status: step.decision.isAgreed ? 1 : 2, reason: step.decision.reason, xfiles_url: step.decision.signature }
        : step === now ? { status: 0 } : { status: 3, status_text: now ? '待审批' : '未审批' }),
      is_send: step.copyIds.length ? 1 : 0,
      send_list: step.copyIds.map(named),
    })),
    { is_end: 1, share_name: '流程结束' },
  ]
}
