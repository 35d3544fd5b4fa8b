import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { newestFirst, one, TIME, type State } from '../../state'
import { nameOf, type Person } from '../account/people'
import { Status, statusOf } from '../approvalFlow/requests'
import { mustUse } from '../organisation/menu'
import {
  describeLine, hasStatusIn, isSelf, lineIn, linesIn, lineWith, looksAfter, stepOf, stepsFor, trailOf, type MaterialLine,
} from './applications'
import { colleagueWith, decidedBy, lineToSupply, tabFor, type Decided } from './approvals'
import { giveTask } from './purchases'
import { isAbandoned, numIn, takeBack, type Surplus } from './receiving'
import { inHundredths, typeNamed } from './stock'
import { showVoucher, type Voucher } from './vouchers'

declare module '../../state' {
  interface State { purchaseRequests: PurchaseRequest[] }
}

/** What somebody wants to be bought for the store. Each material of it is decided and bought by itself. */
interface PurchaseRequest {
  id: number
  applicantId: number
  remark: string
  askedAt: string
  lines: MaterialLine[]
}

export const purchaseRequests: Feature = {
  tables: ['purchaseRequests'],

  seed(state, { managerOnSite, buyerInOffice }) {
    const ask = (days: number, applicant: Person, remark: string, ...wanted: [name: string, num: number][]) =>
      state.add(state.purchaseRequests, {
        applicantId: applicant.id,
        remark,
        askedAt: state.ago(days),
        lines: wanted.map(([name, num]) =>
          ({ id: state.newId(), typeId: typeNamed(state, name).id, num, steps: deciderOf(state, applicant) })),
      })
    const { lines: [ply] } = ask(6, managerOnSite, '一次周转用', ['覆膜胶合板', 120], ['木方', 300])
    ply!.steps[0]!.decision = { isAgreed: false, reason: '先用胜辛路退回来的', at: state.ago(5) }
    ask(1, buyerInOffice, '库存不足两周', ['普通硅酸盐水泥', 30], ['中砂', 50])
  },

  operations: [
    post('buyapply/add', call => {
      mustUse(call, 'cailiaocaigoushenqing')
      const { state, person, params } = call
      state.add<PurchaseRequest>(state.purchaseRequests, {
        applicantId: person.id,
        remark: params.text('remark', ''),
        askedAt: state.now().format(TIME),
        lines: linesIn(call, () => deciderOf(state, person)),
      })
    }),

    get('buyapply/mylist', ({ state, person, params }) => state.purchaseRequests
      .filter(({ applicantId }) => isSelf(state, person, applicantId))
      .reverse()
      .map(({ askedAt, remark, lines }) =>
        ({ addtime: askedAt, remark, detail: lines.filter(hasStatusIn(params)).map(line => describeLine(state, line)) }))
      .filter(({ detail }) => detail.length)),

    get('buyapply/examinelist', call => {
      mustUse(call, 'rukushenpi')
      const { state, person, params } = call
      return arrivalsIn(state)
        .filter(arrival => tabFor(state, person, arrival) === params.number('status'))
        .map(arrival => describe(state, arrival))
    }),

    get('buyapply/info', call => {
      const { state, person } = call
      const arrival = namedArrival(call)
      const { applicantId, steps } = arrival
      const isConcerned = isSelf(state, person, applicantId) || looksAfter(state, person, applicantId)
      if (!isConcerned && tabFor(state, person, arrival) === undefined) throw new Refusal('您无权查看该申请')
      return {
        ...describe(state, arrival),
        proname: state.projects.find(({ id }) => id === arrival.projectId)?.name,
        status: state.purchaseTasks.some(({ id, isDone }) => id === arrival.id && isDone) ? 3 : statusOf(arrival),
        detail: trailOf(state, arrival, steps),
      }
    }),

    post('buyapply/check', call => {
      const arrival = namedArrival(call)
      const { record } = arrival
      record.steps = decidedBy(call, arrival)
      const isNew = statusOf(arrival) === Status.pending && statusOf(record) === Status.agreed
      if (isNew && 'receiptId' in record) takeBack(call.state, record)
    }),

    post('buyapply/savenum', call => {
      const { request, line } = lineToBuy(call)
      if (!looksAfter(call.state, call.person, request.applicantId)) throw new Refusal('只有材料管理人员可以操作')
      if (statusOf(namedArrival(call)) !== Status.pending) throw new Refusal('该申请已审批')
      line.num = numIn(call)
    }),

    post('buyapply/savebuy', call => {
      const { state, person } = call
      const { line } = lineToBuy(call)
      const last = line.steps.at(-1)!
      if (statusOf(line) !== Status.agreed || !isSelf(state, person, last.approverId)) throw new Refusal('请先同意该申请')
      giveTask(state, { id: line.id, typeId: line.typeId, ...designated(call, 0) })
    }),

    post('apply/addbuyapply', call => {
      mustUse(call, 'cailiaoshenpi')
      const { state, params } = call
      const { request, line } = lineToSupply(call, 'aid')
      const { id: receiverId } = colleagueWith(call, params.number('receive_userid'), request.projectId)
      // Whoever has it bought agrees to it.
      if (statusOf(line) !== Status.agreed) line.steps = decidedBy(call, { applicantId: request.applicantId, steps: line.steps }, true)
      giveTask(state, { typeId: line.typeId, site: { lineId: line.id, receiverId }, ...designated(call, request.projectId) })
    }),
  ],
}

/** One decides, who also says who buys: best the head of the company's own office. */
const deciderOf = (state: State, applicant: Person) => stepsFor(state, applicant, 0).slice(0, 1)

const lineToBuy = ({ state, params }: MemberCall) => lineIn(state.purchaseRequests, params.number('id'))

/** Who is to buy how much, and where it may be had for how much. */
const designated = (call: MemberCall, projectId: number) => ({
  buyerId: colleagueWith(call, call.params.number('buy_userid'), projectId).id,
  num: numIn(call),
  supplierId: call.params.number('supplyid', 0),
  price: inHundredths(call.params.number('price', 0)),
  total: inHundredths(call.params.number('total', 0)),
  remark: call.params.text('remark', ''),
  givenAt: call.state.now().format(TIME),
})

/** What is to come into store: bought, or left over on a site. */
interface Arrival extends Decided, Voucher {
  id: number
  typeId: number
  num: number
  askedAt: string
  /** The site on which it was left over. */
  projectId?: number
  record: MaterialLine | Surplus
}

/** Whoever named a buyer who has left decides once more. */
function stepsOf(state: State, { id, steps }: MaterialLine) {
  const isOpenAgain = state.purchaseTasks.some(task => task.id === id && isAbandoned(state, task))
  return isOpenAgain ? [...steps.slice(0, -1), stepOf({ id: steps.at(-1)!.approverId })] : steps
}

function arrivalsIn(state: State) {
  const wanted = state.purchaseRequests.flatMap(({ applicantId, askedAt, remark, lines }) =>
    lines.map((line): Arrival => ({ ...line, steps: stepsOf(state, line), applicantId, askedAt, remark, photos: [], record: line })))
  const left = state.surpluses.map((surplus): Arrival => {
    const { deliveryId, receiverId: applicantId } = one(state.receipts, surplus.receiptId)
    const { request: { projectId }, line: { typeId } } = lineWith(state, one(state.deliveries, deliveryId).lineId)
    return { ...surplus, applicantId, typeId, projectId, record: surplus }
  })
  return newestFirst([...wanted, ...left], ({ askedAt }) => askedAt)
}

const namedArrival = ({ state, params }: MemberCall) => one(arrivalsIn(state), params.number('id'))

const describe = (state: State, arrival: Arrival) => ({
  id: arrival.id,
  type: arrival.projectId ? 2 : 1,
  typename: arrival.projectId ? '余料入库' : '采购入库',
  username: nameOf(state, arrival.applicantId),
  addtime: arrival.askedAt,
  materialtype: arrival.typeId,
  materialtypename: one(state.materialTypes, arrival.typeId).name,
  num: arrival.num,
  ...showVoucher(state, arrival),
})
