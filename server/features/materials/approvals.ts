import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, userOf, type Person } from '../account/people'
import { Status, statusOf, stepInTurn, type Step } from '../approvalFlow/requests'
import { mustUse } from '../organisation/menu'
import { colleaguesOf, isSelf, lineWith, looksAfter, showRequest, stepOf, type MaterialLine, type MaterialRequest } from './applications'
import { deliver, numIn } from './receiving'
import { costOf, inHundredths, inThousandths, inUnits, lotsOf, stockOf } from './stock'
import { voucherIn } from './vouchers'

/** What is asked for and decided by itself. */
export interface Decided {
  applicantId: number
  steps: Step[]
}

export const approvals: Feature = {
  operations: [
    get('apply/examinelist', call => {
      mustUse(call, 'cailiaoshenpi')
      const { state, person, params } = call
      const tab = params.number('status')
      const { id: companyId } = companyOf(state, person)
      const tabOf = ({ applicantId }: MaterialRequest, { steps }: MaterialLine) => tabFor(state, person, { applicantId, steps })
      return state.materialRequests
        .filter(request => request.lines.some(line => tabOf(request, line) === tab))
        .reverse()
        .map(request => {
          // Beside what waits stands what has been decided about the rest.
          const isShown = (line: MaterialLine) => tabOf(request, line) === tab || (!tab && statusOf(line) !== Status.pending)
          const { detail, ...shown } = showRequest(state, request, isShown)
          return { ...shown, detail: detail.map(line => ({ ...line, repertory: stockOf(state, companyId, line.materialtype) })) }
        })
    }),

    post('apply/check', call => {
      const { request: { applicantId }, line } = lineWith(call.state, call.params.number('id'))
      line.steps = decidedBy(call, { applicantId, steps: line.steps })
    }),

    post('apply/savenum', call => {
      lineToSupply(call).line.num = numIn(call)
    }),

    get('apply/repertorylist', call => lotsFor(call, lineToSupply(call).line).map(({ lot: { id, price }, left }) =>
      ({ id, surplus: inUnits(left), price: price / 100, total: costOf(left, price) / 100 }))),

    post('apply/addgoods', call => {
      const { state, params } = call
      const { request, line } = lineToSupply(call)
      if (statusOf(line) !== Status.agreed) throw new Refusal('该申请尚未同意')
      const lots = lotsFor(call, line)
      const nums = params.numbers('num')
      const taken = params.numbers('wid').flatMap((id, index) => {
        const num = nums[index] ?? 0
        const found = lots.find(({ lot }) => lot.id === id)
        if (num < 0 || !found || inThousandths(num) > found.left) throw new Refusal('库存数量不足')
        return num ? [{ lot: found.lot, num }] : []
      })
      if (!taken.length) throw new Refusal('请选择库存发货')
      deliver(state, {
        lineId: line.id,
        kind: 1,
        receiverId: colleagueWith(call, params.number('receive_userid'), request.projectId).id,
        total: inHundredths(params.number('total')),
        ...voucherIn(state, params),
        sentAt: state.now().format(TIME),
      }, taken)
    }),

    get('materiallib/getall', ({ state, person }) => {
      const users = colleaguesOf(state, person).map(colleague => userOf(state, colleague))
      return [...new Set(users)].map(({ id, name }) => ({ ID: id, Name: name }))
    }),
  ],
}

const lotsFor = ({ state, person }: MemberCall, { typeId }: { typeId: number }) => lotsOf(state, companyOf(state, person).id, typeId)

export function lineToSupply(call: MemberCall, field = 'id') {
  const found = lineWith(call.state, call.params.number(field))
  if (!looksAfter(call.state, call.person, found.request.applicantId)) throw new Refusal('只有材料管理人员可以操作')
  return found
}

/** Somebody of the company, best where they work on that site. */
export function colleagueWith({ state, person }: MemberCall, userId: number, projectId: number) {
  const places = colleaguesOf(state, person).filter(other => userOf(state, other).id === userId)
  return places.find(place => place.projectId === projectId) ?? one(places, places[0]?.id ?? 0)
}

/** Whoever looks after the company's materials may decide at any time, only not about what they ask for themselves. */
const decidesFor = (state: State, person: Person, applicantId: number) =>
  looksAfter(state, person, applicantId) && !isSelf(state, person, applicantId)

/** Where somebody finds it: numbered like the status, but by their own decision if they have made one. */
export function tabFor(state: State, person: Person, asked: Decided) {
  const isOwn = ({ approverId }: Step) => isSelf(state, person, approverId)
  const now = stepInTurn(asked)
  const isManager = decidesFor(state, person, asked.applicantId)
  if (now && (isManager || isOwn(now))) return Status.pending
  const own = asked.steps.find(step => step.decision && isOwn(step))?.decision
  if (own) return own.isAgreed ? Status.agreed : Status.rejected
  return isManager ? statusOf(asked) : undefined
}

/** The steps after what the caller has decided. */
export function decidedBy(call: MemberCall, asked: Decided, isAgreed = call.params.number('status') === 1): Step[] {
  const { state, person, params } = call
  const own = asked.steps.filter(({ decision }) => decision).at(-1)
  // Whoever has agreed, but couldn't deliver or name a buyer then, sends both again.
  if (isAgreed && statusOf(asked) === Status.agreed && own && isSelf(state, person, own.approverId)) return asked.steps
  if (statusOf(asked) !== Status.pending) throw new Refusal('该申请已审批')
  if (tabFor(state, person, asked) !== Status.pending) throw new Refusal('该申请不由您审批')

  const decision = { isAgreed, reason: params.text('remark', ''), at: state.now().format(TIME) }
  const now = stepInTurn(asked)!
  if (!decidesFor(state, person, asked.applicantId)) return asked.steps.map(step => (step === now ? { ...step, decision } : step))
  // In place of all who are still to come.
  return [...asked.steps.filter(step => step.decision), { ...stepOf(person), decision }]
}
