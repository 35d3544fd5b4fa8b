/*
 * Lets somebody ask to leave the company by a request with approval steps, and dismisses the
 * applicant when it is granted. Both operations consult isPending: the count answers with a
 * message that the app can show beforehand, and the post refuses with the same text. The request's
 * facts hold nothing but the reason.
 */
import { get, post, Reply, type Feature } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import type { Person } from '../account/people'
import { chosenSteps } from '../approvalFlow/flowForms'
import { requestsOf, Status, statusOf } from '../approvalFlow/requests'
import { dismiss } from '../organisation/orgPeople'

interface Resignation {
  reason: string
}

const PENDING = '您已申请过离职，请等待审核'

const resignations = requestsOf<Resignation>({
  name: '离职',
  count: 'user_count',
  messages: { forApprover: 51, forApplicant: 50 },
  steps: (call, applicant) => chosenSteps(call, applicant, 7),
  read: ({ params }) => ({ reason: params.text('content') }),
  show: ({ facts }) => ({ typename: '离职', because: facts.reason }),
  grant: ({ applicantId }, state) => dismiss(state, one(state.persons, applicantId)),
})

export const resignation: Feature = {
  operations: [
    get('user/dimissioncount', ({ state, person }) => new Reply(null, isPending(state, person) ? { message: PENDING } : {})),
    post('v2/app/user/dimissionPost', call => {
      // Must come before ask, or a second request would stand beside the waiting one. The
      // comparison is by identityId, so a request made from another place of the same identity
      // blocks this one too.
      if (isPending(call.state, call.person)) throw new Refusal(PENDING)
      resignations.ask(call)
    }),
  ],
}

/** Whoever leaves, leaves the company with all places there. */
const isPending = (state: State, { identityId }: Person) => resignations.all(state).some(request =>
  statusOf(request) === Status.pending && one(state.persons, request.applicantId).identityId === identityId)
