import { recordOf, rowsOf, type Id, type Numeric } from '@/common/answers'
import type { api } from '@/common/api'
import { p } from '@/common/p'
import { approverParams, type ArvQuery } from './approver'
import type { FactsOf, Shown } from './changes'
import { askGroups, statusOf, type DecisionAndNext, type FirstGenBatchGroup, type TryDecision } from './decision'
import type { FirstGenTrailItem } from './olderFlow'
import { namesOf, type OwnRequestRow } from './ownRequest'
import { isNew, type Tickable } from './ticks'
import type { TrailStep } from './tryTrail'

type Call = typeof api.dayoffOne

/** One kind of request for those who decide about it, several at once too: all that `RequestArv` has to know. */
export interface ArvKind<Row extends Tickable> {
  /** "请假" */
  name: string
  tabs?: readonly string[]
  reloads?: 'shown' | 'saved'
  /** The server can't search its lists. */
  hasNoSearch?: boolean
  ask(query: ArvQuery, projectId?: Id): Promise<{ rows: readonly Row[]; count?: number }>
  /** Who has asked for what, and when. */
  headOf(row: Row): { title: string; time: string }
  facts(row: Row, tab: number): FactsOf
  /** The label of the fact that decides. */
  main?: string
  /** In full, what `facts` only begin to tell. */
  whole?(row: Row): Shown
  open(row: Row, tab: number): unknown
  /** Opens the page where it is decided, or says why it can't be; gives nothing where that is done here. */
  decideElsewhere?(row: Row, isAgreed?: boolean): unknown
  /** The server has no way to decide about several. */
  isSingle?: boolean
  /** Who may come next, for requests of the older kind. */
  groupsOf?(rows: readonly Row[]): Promise<FirstGenBatchGroup[]>
  /** Answers what is said then. */
  decide(rows: readonly Row[], decision: DecisionAndNext): Promise<string>
  /** Whether a remark must be written. Left out: only for a refusal. */
  needsRemark?(rows: readonly Row[], isAgreed: boolean): boolean
  /** What is decided about, where the person named in the row hasn't asked for it. */
  subjectOf?(row: Row): string
  needsApprover?: boolean
  /** Whoever agrees signs. */
  isSigned?: boolean
  quickTags?: readonly string[]
}

/** What the server tells of every request that takes a flow, in its lists and by itself. */
export interface FlowRequest extends OwnRequestRow, Tickable {
  ID: Id
  id?: Id
  /** The applicant: in lists, by itself, and in one of the older kind. */
  username?: string
  u_name?: string
  applicant_name?: string
  /** 1: the viewer is in turn to decide. */
  is_now?: Numeric
  approval?: TrailStep[]
  approval_record?: FirstGenTrailItem[]
  /** 1 for the company, else for a project. */
  category?: Numeric
  company_name?: string
  project_name?: string
}

/** One kind of request for whoever has sent it: all that `OwnRequest` has to know. */
export interface OwnKind<Request extends FlowRequest> {
  name: string
  main?: string
  addedAt(request: Request): string | undefined
  withdraw(names: ReturnType<typeof namesOf>): Promise<unknown>
  own: {
    /** In the question whether to withdraw it. */
    name: string
    /** By which reminders call it. */
    type?: number
    /** Names it. */
    dayOf(request: Request): string | undefined
    facts(request: Request): FactsOf
  }
}

/**
 * One kind of request that takes a flow, described by the feature that owns its record. The history of its applicant, the
 * list and the pages of its approvers and every decision about it follow from this.
 */
interface FlowKind<Request extends FlowRequest>
  extends OwnKind<Request>, Pick<ArvKind<Request>, 'name' | 'facts' | 'main' | 'open' | 'needsRemark'> {
  /** By which the lists of approvers call it. */
  code: number
  /** Where the server has other names for `ID` or `status`. */
  settle?(request: Request): Request
  list: Call
  read: Call
  send: Call
  withdraw: Call
  /** On the page of its own. */
  details: {
    summary(request: Request): string
    times(request: Request): (string | undefined)[]
    facts(request: Request): FactsOf
    /** A refusal says why. */
    needsReason: boolean
  }
  /** From before the company's own flows. */
  older: {
    read: Call
    /** Who may come next. */
    groups?: Call
    decide(requests: readonly Request[], decision: DecisionAndNext): Promise<unknown>
    /** On the page of its own, where who comes next stands in its record. */
    decideOne(request: Request, isAgreed: boolean, remark: string): Promise<unknown>
    mayDecide(request: Request): boolean
    startOf(request: Request): string | undefined
    facts(request: Request): FactsOf
  }
}

export type RequestKind<Request extends FlowRequest> = FlowKind<Request> & ArvKind<Request>

export const placeOf = ({ category, company_name, project_name }: FlowRequest) =>
  (Number(category) === 1 ? company_name : project_name)
export const placeFact = ({ category }: FlowRequest, place?: string) => ({ [Number(category) === 1 ? '公司名称' : '项目名称']: place })

const same = <Request>(request: Request) => request

export const flowKind = <Request extends FlowRequest>(kind: FlowKind<Request>): RequestKind<Request> => ({
  ...kind,
  reloads: 'saved',

  async ask({ tab: type, ...query }, projectId) {
    const { rows, count } = rowsOf(await kind.list<Request[]>({ ...query, type, ...approverParams(projectId), new_type: kind.code }))
    return { rows: rows.map(kind.settle ?? same), count }
  },

  headOf: request => ({
    title: `${request.username ?? ''}提交的${kind.name}`,
    time: p.formatCalendarDate(kind.addedAt(request)),
  }),

  /** Nobody is named for the next step of a flow that the company has set up. */
  async groupsOf(requests) {
    const { groups } = kind.older
    return groups && !requests.some(isNew) ? askGroups(groups, requests.map(({ ID }) => ID)) : []
  },

  async decide(requests, decision) {
    if (requests.some(isNew)) {
      const list = requests.map(namesOf)
      await kind.send({ list, status: statusOf(decision), reason: decision.remark } satisfies TryDecision)
    } else await kind.older.decide(requests, decision)
    return '操作成功'
  },
})

export const readRequest = async <Request extends FlowRequest>({ read }: RequestKind<Request>, params: object) =>
  recordOf(await read<Request>(params))

export const readOlder = async <Request extends FlowRequest>({ older, settle = same }: RequestKind<Request>, id?: Id) =>
  settle(recordOf(await older.read<Request>({ id })))
