import { paged, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, isAdministrator, isEmployed, nameOf, ownPerson, userOf, type Person } from '../account/people'
import { sendMessage } from '../notices/messages'

declare module '../../state' {
  interface State { requests: Request[] }
}

/** What somebody asks for, and others approve one after the other. */
export interface Request<Facts = unknown> {
  id: number
  /** `try_recordid`: another one once the applicant has changed it, so that nobody decides about what it was before. */
  recordId: number
  kind: Kind<Facts>
  applicantId: number
  /** `try_flowid`; 0 where the form simply names an approver. */
  flowId: number
  steps: Step[]
  askedAt: string
  isWithdrawn: boolean
  facts: Facts
  /** From before the company set up its flows. */
  isOlder?: boolean
}

/** People stand here by their places: the same user may ask on site and approve in the office. */
export interface Step {
  name: string
  approverId: number
  /** Who is told once the step is approved. */
  copyIds: number[]
  decision?: Decision
}

interface Decision {
  isAgreed: boolean
  reason: string
  /** Path of the picture. */
  signature?: string
  at: string
}

/** What is special about one kind of request. */
export interface Kind<Facts> {
  name: string
  /** The name under which the app shows how many wait. */
  count: string
  /** The name for what waits for finance, where that is counted apart. */
  financeCount?: string
  /** The types of the messages that open it. */
  messages: { forApprover: number; forApplicant: number }
  /** Who approves: `chosenSteps` of a flow, or the one approver whom the form names. */
  steps(call: MemberCall, applicant: Person): Step[]
  read(call: MemberCall, applicant: Person): Facts
  show(request: Request<Facts>, state: State): object
  /** The step that must follow the first approver's in requests from before the flows; else that approver decides. */
  olderEnd?: string
  /** What is different about the applicant's message when it doesn't open the request itself. */
  outcome?(request: Request<Facts>): { type?: number; sendId: number }
  /** It waits for its approvers also when the applicant has left. */
  outlivesLeaving?: boolean
  /** What follows once the last approver has agreed. */
  grant?(request: Request<Facts>, state: State): void
}

export const requests: Feature = { tables: ['requests'] }

export const Status = { pending: 0, agreed: 1, rejected: 2, withdrawn: 3 } as const

/** Whatever somebody approves, even if it takes no flow. */
type Approved = Pick<Request, 'steps'> & Partial<Pick<Request, 'isWithdrawn'>>

export function statusOf({ isWithdrawn, steps }: Approved) {
  if (isWithdrawn) return Status.withdrawn
  if (steps.some(({ decision }) => decision?.isAgreed === false)) return Status.rejected
  return steps.every(({ decision }) => decision) ? Status.agreed : Status.pending
}

/** The step whose approver must decide now. */
export const stepInTurn = (request: Approved) =>
  statusOf(request) === Status.pending ? request.steps.find(({ decision }) => !decision) : undefined

export const isForFinance = ({ name }: Step) => name.includes('财务')

/** The name under which a request that waits is counted. */
export function countOf(request: Request) {
  const { kind: { count, financeCount = count } } = request
  return isForFinance(stepInTurn(request)!) ? financeCount : count
}

/** Most of what somebody asked for who has left since waits for nobody. */
const waitsFor = (state: State, approver: Person, request: Request) => stepInTurn(request)?.approverId === approver.id
  && (request.kind.outlivesLeaving || isEmployed(state, one(state.persons, request.applicantId)))

export const waitingFor = (state: State, approver: Person) => state.requests.filter(request => waitsFor(state, approver, request))

/** The latest that an approver has decided. */
export const lastDecision = ({ steps }: Pick<Request, 'steps'>) => steps.filter(({ decision }) => decision).at(-1)?.decision

type Concerns = (step: Step) => boolean

/** The tab in which an approver finds a request: numbered like the status, but by their own decision. */
function tabOf(state: State, approver: Person, request: Request, concerns: Concerns) {
  if (waitsFor(state, approver, request) && concerns(stepInTurn(request)!)) return Status.pending
  const own = request.steps.filter(step => step.approverId === approver.id && concerns(step))
  if (own.length && request.isWithdrawn) return Status.withdrawn
  const last = lastDecision({ steps: own })
  return last && (last.isAgreed ? Status.agreed : Status.rejected)
}

/** What every list and detail page reads of a request. */
export function rowOf(state: State, request: Request) {
  const applicant = one(state.persons, request.applicantId)
  const { name } = userOf(state, applicant)
  return {
    ID: request.id,
    try_recordid: request.isOlder ? undefined : request.recordId,
    try_flowid: request.flowId,
    is_new: request.isOlder ? 0 : 1,
    status: statusOf(request),
    is_examine: isUntouched(request) ? 0 : 1,
    username: name,
    u_name: name,
    ...placeOf(state, applicant),
    ...request.kind.show(request, state),
  }
}

/** The company or the project that a request is about. */
export function placeOf(state: State, person: Person) {
  const project = state.projects.find(({ id }) => id === person.projectId)
  return { category: project ? 2 : 1, company_name: companyOf(state, person).name, project_name: project?.name }
}

export const isUntouched = ({ steps }: Request) => steps.every(({ decision }) => !decision)

/** An applicant may take back or change a request until somebody has decided about it. */
export function mustBeUntouched(request: Request, applicant: Person) {
  if (request.applicantId !== applicant.id) throw new Refusal('只能操作自己的申请')
  if (statusOf(request) !== Status.pending || !isUntouched(request)) throw new Refusal('该申请已审批，不能撤销或修改')
}

/** Tells whoever comes next: an approver, or after the last one the applicant. */
export function moveOn(state: State, request: Request) {
  const { kind: { name, messages, grant, outcome }, applicantId } = request
  const next = stepInTurn(request)
  if (next) return tell(state, request, next.approverId, messages.forApprover, `${name}审批`)
  const isGranted = statusOf(request) === Status.agreed
  const { type, sendId } = { type: messages.forApplicant, sendId: request.id, ...outcome?.(request) }
  tell(state, request, applicantId, type, `${name}审批${isGranted ? '已通过' : '被驳回'}`, sendId)
  if (isGranted) grant?.(request, state)
}

/** Refuses whoever has neither asked for it, nor decides about it, nor gets a copy. */
export function mustConcern({ id }: Person, { applicantId, steps }: Request) {
  if (![applicantId, ...steps.flatMap(({ approverId, copyIds }) => [approverId, ...copyIds])].includes(id)) {
    throw new Refusal('您无权查看该申请')
  }
}

export function decideStep(state: State, request: Request, step: Step, decision: Omit<Decision, 'at'>) {
  step.decision = { ...decision, at: state.now().format(TIME) }
  if (decision.isAgreed) {
    for (const id of step.copyIds) tell(state, request, id, request.kind.messages.forApprover, '审批抄送通知')
  }
  moveOn(state, request)
}

export const administratorOver = (state: State, person: Person) => state.persons.find(other =>
  isAdministrator(other) && isEmployed(state, other) && companyOf(state, other) === companyOf(state, person))

/** What waits for somebody who leaves their company is for its administrator to decide. */
export function handOver(state: State, leaver: Person) {
  const company = companyOf(state, leaver)
  const administrator = administratorOver(state, leaver)
  if (!administrator) return
  const isVacant = ({ approverId, decision }: Step) => {
    const approver = one(state.persons, approverId)
    return !decision && !isEmployed(state, approver) && companyOf(state, approver) === company
  }
  for (const request of state.requests) {
    const step = stepInTurn(request)
    const isNews = step && isVacant(step)
    for (const vacant of request.steps.filter(isVacant)) vacant.approverId = administrator.id
    if (isNews) moveOn(state, request)
  }
}

function tell(state: State, { id, kind, applicantId }: Request, personId: number, type: number, title: string, sendId = id) {
  const content = `${nameOf(state, applicantId)}的${kind.name}申请`
  sendMessage(state, personId, { type, title, content, sendId })
}

type Past = Pick<Request, 'applicantId' | 'askedAt' | 'steps' | 'flowId' | 'isOlder'> & { isWithdrawn?: boolean }
type Fits<Facts> = (request: Request<Facts>) => boolean

/** The operations of one kind of request, for its feature to put under their paths: `post('v5/dayoff/add', leave.ask)`. */
export function requestsOf<Facts>(kind: Kind<Facts>) {
  /** Newest first. */
  const all = (state: State) =>
    state.requests.filter((request): request is Request<Facts> => request.kind === kind).reverse()

  /** An applicant's history. */
  const listOwn = ({ state, person, params }: MemberCall, fits: Fits<Facts> = () => true) => {
    const own = all(state).filter(request => request.applicantId === person.id && fits(request))
    return paged(own.map(request => rowOf(state, request)), params)
  }

  /** One tab of an approver's list; of the steps that concern it, where somebody approves in two offices. */
  const tabToDecide = ({ state, person, params }: MemberCall, tab: number, concerns: Concerns = () => true) => all(state)
    .filter(request => tabOf(state, person, request, concerns) === tab)
    .map(request => rowOf(state, request))
    .filter(({ username }) => username.includes(params.text('search', '')))

  return {
    all,
    granted: (state: State) => all(state).filter(request => statusOf(request) === Status.agreed),

    /** The one with this number. */
    seen({ state, person }: MemberCall, id: number) {
      const request = one(all(state), id)
      mustConcern(person, request)
      return request
    },

    /** A new request; or with its `id` a change of one that is still untouched. */
    ask(call: MemberCall) {
      const { state, user, params } = call
      const applicant = params.has('person_id') ? ownPerson(state, user, params.number('person_id')) : call.person
      const earlier = params.has('id') ? one(all(state), params.number('id')) : undefined
      if (earlier) mustBeUntouched(earlier, applicant)

      const asked = {
        kind,
        recordId: state.newId(),
        applicantId: applicant.id,
        flowId: params.number('try_flowid', 0),
        steps: kind.steps(call, applicant),
        facts: kind.read(call, applicant),
        askedAt: state.now().format(TIME),
        isWithdrawn: false,
      }
      const request = earlier
        ? Object.assign(earlier, asked)
        : state.add(state.requests, asked)
      moveOn(state, request)
    },

    /** One that was asked for earlier. */
    keep(state: State, ask: Past, facts: Facts) {
      return state.add(state.requests, { ...ask, kind, facts, recordId: state.newId(), isWithdrawn: ask.isWithdrawn ?? false })
    },

    /** One from before the flows, with its first approver. */
    keepOlder(state: State, { approverId, ...ask }: Pick<Past, 'applicantId' | 'askedAt'> & { approverId: number }, facts: Facts) {
      return this.keep(state, { ...ask, steps: [{ name: '', approverId, copyIds: [] }], flowId: 0, isOlder: true }, facts)
    },

    listOwn,

    /** `listOwn` in the words of the newer histories, which only leave and overtime have. */
    historyOfOwn(call: MemberCall, fits?: Fits<Facts>) {
      const { data, more } = listOwn(call, fits)
      return { list: data, page: { totalCount: more.count } }
    },

    tabToDecide,
    listToDecide: (call: MemberCall) => paged(tabToDecide(call, call.params.number('type')), call.params),
  }
}
