/*
 * Lists the messages of the caller's current place, counts the unread ones and marks them as read.
 * A message counts as done when it has a readAt or when isSettled finds that its cause is gone.
 * The latter is worked out from requests, site entries, sign-ins and exams at each call and never
 * stored. The badge, the list and the marking of all rely on the same test, so they agree with
 * each other.
 */
import { get, paged, post, type Feature } from '../../feature'
import { one, TIME, type State } from '../../state'
import { userOf, type Person } from '../account/people'
import { isForFinance, stepInTurn, type Request } from '../approvalFlow/requests'
import { FORGOTTEN, signInsOfToday } from '../signIn/attendance'
import { dayOf } from '../signIn/shifts'
import { mustTakeExam } from '../siteEntry/safetyExams'
import { ENTRY, isUndecided } from '../siteEntry/siteEntry'
import { UNSIGNED, type Message } from './messages'
import { unreadNotices } from './notices'

/** What waits for somebody and is only ended by the work itself: approvals and exams. */
const EXAM = 63
/**
 * Marking all as read passes over these types, so that a pending task doesn't vanish from the
 * count. Closing a single message still works for them.
 */
const reminders = [4, 16, 18, 26, 41, ENTRY, EXAM]
/**
 * Copies of approvals are told apart by their title, because they may have the type of a reminder
 * though their receiver has nothing to decide.
 */
const COPY = '审批抄送通知'

export const messageCentre: Feature = {
  operations: [
    get('v5/message/getnum', ({ state, person }) => {
      const notice = unreadNotices(state, person).length
      const message = unreadMessages(state, person).length
      return { notice, message, total: notice + message }
    }),

    get('v5/message/list', ({ state, person, params }) =>
      paged(ownMessages(state, person).reverse().map(message => rowOf(state, message)), params)),

    post('v5/message/close', ({ state, person, params }) => {
      // Looked up among the caller's own messages, so nobody can close those of another person.
      one(ownMessages(state, person), params.number('id')).readAt = state.now().format(TIME)
    }),
    post('v5/message/mark-all-read', ({ state, person }) => {
      const readAt = state.now().format(TIME)
      for (const message of unreadMessages(state, person)) {
        if (!reminders.includes(message.type) || message.title === COPY) message.readAt = readAt
      }
    }),
  ],
}

const ownMessages = (state: State, person: Person) => state.messages.filter(({ personId }) => personId === person.id)

const requestOf = (state: State, { sendId }: Message) => state.requests.find(({ id }) => id === sendId)

/**
 * The type is checked too, since sendId may point to another kind of record that happens to have
 * the same number.
 */
const shiftOf = (state: State, { type, sendId }: Message) => state.signIns.find(({ id }) => type === FORGOTTEN && id === sendId)

/** Whoever has decided, passed, signed in, or was asked about what is withdrawn by now, needs no reminder of it. */
function isSettled(state: State, message: Message) {
  const person = one(state.persons, message.personId)
  if (message.type === EXAM) return !mustTakeExam(state, person)
  if (message.type === ENTRY) return state.siteEntries.some(entry => entry.id === message.sendId && !isUndecided(entry))
  // Settled once the shift has an end, and also when there is no such shift any more.
  if (message.type === FORGOTTEN) return !state.signIns.some(({ id, end }) => id === message.sendId && !end)
  // Recognised by its content, because other messages share its type. It is judged by the user, so
  // signing in at another of their places settles it as well.
  if (message.content === UNSIGNED) return signInsOfToday(state, userOf(state, person)).length > 0
  const request = requestOf(state, message)
  // Applies only to the message that asked for a decision, not to news for the applicant or
  // copies. It is settled as soon as another approver's step is in turn, or none is.
  return request?.kind.messages.forApprover === message.type && message.title !== COPY
    && stepInTurn(request)?.approverId !== message.personId
}

export const unreadMessages = (state: State, person: Person) =>
  ownMessages(state, person).filter(message => !message.readAt && !isSettled(state, message))

function rowOf(state: State, message: Message) {
  const { id, type, title, content, sendId, sentAt, readAt, personId } = message
  const request = requestOf(state, message)
  const shift = shiftOf(state, message)
  return {
    id,
    type,
    title,
    content,
    addtime: sentAt.slice(0, 16),
    status: readAt || isSettled(state, message) ? 1 : 0,
    send_id: sendId,
    ...(shift && { signed_supplement_time: dayOf(shift) }),
    ...(request && {
      service_id: request.id,
      dayoff_id: request.id,
      is_new: request.isOlder ? 0 : 1,
      try_recordid: request.recordId,
      remark: isOfFinance(request, personId) ? 2 : 1,
    }),
  }
}

/** By what somebody has to decide now, or has decided last: the same person may do both. */
function isOfFinance(request: Request, personId: number) {
  // If somebody has steps 1 and 3, step 1 counts while step 2 is in turn, as the last one they
  // decided. Once step 3 is in turn, that one counts.
  const own = request.steps.filter(({ approverId }) => approverId === personId)
  const step = own.find(step => step === stepInTurn(request)) ?? own.filter(({ decision }) => decision).at(-1)
  return Boolean(step && isForFinance(step))
}
