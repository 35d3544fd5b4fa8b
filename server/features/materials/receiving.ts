import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { keepSample } from '../account/files'
import { companyOf, isEmployed, nameOf, type Person } from '../account/people'
import { leaderOf } from '../approvalFlow/approvalFlows'
import { Status, statusOf, type Step } from '../approvalFlow/requests'
import { mustUse } from '../organisation/menu'
import {
  describeLine, describeRequest, isSelf, lineWith, looksAfter, showRequests, stepOf, trailOf, type MaterialLine,
} from './applications'
import type { PurchaseTask } from './purchases'
import { bringIn, costOf, inHundredths, inThousandths, inUnits, lotsOf, stockOf, takeOut, type StockMove } from './stock'
import { showVoucher, voucherIn, type Voucher } from './vouchers'

declare module '../../state' {
  interface State {
    deliveries: Delivery[]
    receipts: Receipt[]
    surpluses: Surplus[]
  }
}

/** Material that was sent to whoever asked for it. How much of which lot stands in the book of the store. */
interface Delivery extends Voucher {
  id: number
  lineId: number
  /** 1 from the store, 0 from the factory. */
  kind: 0 | 1
  receiverId: number
  sentAt: string
  isReceived: boolean
  /** In cents, as whoever sent it has rounded it. */
  total?: number
}

/** What somebody has signed for of a delivery. */
interface Receipt extends Voucher {
  id: number
  deliveryId: number
  receiverId: number
  num: number
  signedAt: string
}

/** What is left over of what somebody has signed for. */
export interface Surplus extends Voucher {
  id: number
  receiptId: number
  num: number
  askedAt: string
  steps: Step[]
}

export const receiving: Feature = {
  tables: ['deliveries', 'receipts', 'surpluses'],

  seed(state, { foremanOnSite, managerOnSite, buyerOnSite }) {
    const photo = (caption = '', name = 'cement') => ({ fileId: keepSample(state, `site/${name}.svg`).id, caption })
    const [first, second] = state.materialRequests.map(({ lines }) => lines[0]!) as [MaterialLine, MaterialLine]
    const send = (
      days: number, { id: receiverId }: Person, { id: lineId }: MaterialLine, kind: Delivery['kind'], lot: StockMove, num: number,
    ) =>
      deliver(state, { lineId, kind, receiverId, remark: '数量已点清', photos: [photo()], sentAt: state.ago(days) }, [{ lot, num }])
    const oldestLot = ({ typeId }: MaterialLine) => lotsOf(state, companyOf(state, buyerOnSite).id, typeId)[0]!.lot

    const fromStore = send(10, managerOnSite, first, 1, oldestLot(first), 6)
    fromStore.isReceived = true
    const receipt = state.add<Receipt>(state.receipts, {
      deliveryId: fromStore.id,
      receiverId: managerOnSite.id,
      num: 6,
      remark: '袋子完好，数量相符',
      photos: [photo('卸在2#楼东侧，已垫高盖好'), photo('', 'building')],
      signedAt: state.ago(9),
    })
    const rest = bringIn(state, buyerOnSite, {
      typeId: first.typeId, amount: inThousandths(2), price: 42500, reason: '指定采购', supplier: '上海砾石建材有限公司', source: '厂家', at: state.ago(9),
    })
    send(9, managerOnSite, first, 0, rest, 2)
    const surplus = state.add<Surplus>(state.surpluses, {
      receiptId: receipt.id,
      num: 0.5,
      remark: '砌筑完剩10袋',
      photos: [photo()],
      askedAt: state.ago(3),
      steps: [{ ...stepOf(buyerOnSite), decision: { isAgreed: true, reason: '', at: state.ago(2) } }],
    })
    takeBack(state, surplus)

    send(2, foremanOnSite, second, 1, oldestLot(second), 20)
  },

  operations: [
    get('apply/info', call => {
      const { state, person, params } = call
      const { request, line } = seenLine(call, params.number('id'))
      const sent = (kind: Delivery['kind']) => state.deliveries
        .filter(delivery => delivery.lineId === line.id && delivery.kind === kind)
        .map(delivery => ({
          sid: delivery.id,
          num: deliveredIn(state, delivery),
          ...showVoucher(state, delivery),
          addtime: delivery.sentAt,
          over: delivery.isReceived ? 1 : 0,
        }))
      return {
        ...describeRequest(state, request),
        ...describeLine(state, line),
        repertory: stockOf(state, companyOf(state, person).id, line.typeId),
        detail: trailOf(state, request, line.steps),
        uses: sent(1),
        apply: sent(0),
        use: state.deliveries.filter(({ lineId, kind }) => lineId === line.id && kind).map(delivery => showCosts(state, delivery)),
        buyapply: state.purchaseTasks.filter(({ site }) => site?.lineId === line.id).map(task => ({
          // What somebody who has left was still to buy can be given to somebody else.
          num: isAbandoned(state, task) ? boughtFor(state, task) : task.num,
          buyname: nameOf(state, task.buyerId),
          receivename: nameOf(state, task.site!.receiverId),
          addtime: task.givenAt,
        })).filter(({ num }) => num),
      }
    }),

    get('apply/receiving', call => {
      mustUse(call, 'shouliao')
      const { state, person } = call
      const sent = new Set(state.deliveries.filter(delivery => receives(state, person, delivery)).map(({ lineId }) => lineId))
      return showRequests(state, state.materialRequests, ({ id }) => sent.has(id))
    }),

    post('apply/receivingadd', call => {
      const { state, person, params } = call
      const delivery = deliveryToReceive(call)
      if (delivery.isReceived) throw new Refusal('该发货已收料完成')
      state.add<Receipt>(state.receipts, {
        deliveryId: delivery.id,
        receiverId: person.id,
        num: numIn(call),
        ...voucherIn(state, params),
        signedAt: state.now().format(TIME),
      })
    }),

    post('apply/receivingover', call => {
      deliveryToReceive(call).isReceived = true
    }),

    get('apply/harvest', call => {
      const { state } = call
      const delivery = namedDelivery(call)
      return state.receipts.filter(({ deliveryId }) => deliveryId === delivery.id).map(receipt => ({
        id: receipt.id,
        username: nameOf(state, receipt.receiverId),
        num: receipt.num,
        ...showVoucher(state, receipt),
        addtime: receipt.signedAt,
      }))
    }),

    post('apply/addsurplus', call => {
      const { state, person, params } = call
      const receipt = one(state.receipts, params.number('id'))
      if (!isSelf(state, person, receipt.receiverId)) throw new Refusal('只能退回自己签收的材料')
      const returned = surplusesOf(state, receipt)
        .filter(surplus => statusOf(surplus) !== Status.rejected)
        .reduce((sum, { num }) => sum + num, 0)
      const num = numIn(call)
      if (inThousandths(returned + num) > inThousandths(receipt.num)) throw new Refusal('余料数量不能超过签收数量')
      const { line } = lineOf(state, receipt)
      state.add<Surplus>(state.surpluses, {
        receiptId: receipt.id,
        num,
        ...voucherIn(state, params),
        askedAt: state.now().format(TIME),
        // Whoever has handed it out takes it back.
        steps: line.steps.slice(-1).map(({ approverId }) => stepOf({ id: approverId })),
      })
    }),

    get('apply/detailist', call => {
      const { state, params } = call
      const receipt = one(state.receipts, params.number('id'))
      const { request, line } = lineOf(state, receipt)
      seenLine(call, line.id)
      const { typename } = describeLine(state, line)
      return surplusesOf(state, receipt).reverse().map(surplus => ({
        status: statusOf(surplus),
        proname: describeRequest(state, request).proname,
        materialtypename: typename,
        num: surplus.num,
        ...showVoucher(state, surplus),
        addtime: surplus.askedAt,
      }))
    }),
  ],
}

export const isAbandoned = (state: State, { isDone, buyerId }: PurchaseTask) => !isDone && !isEmployed(state, one(state.persons, buyerId))

const boughtFor = (state: State, task: PurchaseTask) =>
  state.purchases.filter(({ forId }) => forId === task.id).reduce((sum, { num }) => sum + num, 0)

/** Takes what is delivered out of its lots. */
export function deliver(state: State, sent: Omit<Delivery, 'id' | 'isReceived'>, taken: { lot: StockMove; num: number }[]) {
  const { request } = lineWith(state, sent.lineId)
  const delivery = state.add<Delivery>(state.deliveries, { ...sent, isReceived: false })
  for (const { lot, num } of taken) {
    takeOut(state, lot, inThousandths(num), {
      reason: sent.kind ? '库存发货' : '厂家发货',
      personId: sent.receiverId,
      projectId: request.projectId,
      deliveryId: delivery.id,
      at: sent.sentAt,
    })
  }
  return delivery
}

/** What somebody has agreed to take back is in store again, at the price at which it went out. */
export function takeBack(state: State, { receiptId, num, steps }: Surplus) {
  const { deliveryId, receiverId } = one(state.receipts, receiptId)
  const { typeId, price, supplier, source } = movesOf(state, { id: deliveryId }).at(-1)!
  const at = steps.at(-1)!.decision!.at
  const returned = { amount: inThousandths(num), reason: '余料入库', returnedFrom: deliveryId, at }
  bringIn(state, one(state.persons, receiverId), { typeId, price, supplier, source, ...returned })
}

/** What was taken out of which lot, and what it has cost. */
export function showCosts(state: State, delivery: Delivery) {
  const detail = movesOf(state, delivery).map(({ amount, price }) =>
    ({ num: inUnits(-amount), price: price / 100, total: costOf(-amount, price) / 100 }))
  return {
    detail,
    num: deliveredIn(state, delivery),
    total: (delivery.total ?? detail.reduce((sum, { total }) => sum + inHundredths(total), 0)) / 100,
    username: nameOf(state, delivery.receiverId),
    ...showVoucher(state, delivery),
    addtime: delivery.sentAt,
  }
}

/** What a delivery has cost its project in the end: not what came back into store. */
export function showUse(state: State, delivery: Delivery) {
  const { num, total, username, addtime } = showCosts(state, delivery)
  const returned = state.stockMoves.filter(({ returnedFrom }) => returnedFrom === delivery.id)
  const left = returned.reduce((sum, { amount }) => sum - amount, inThousandths(num))
  const cost = returned.reduce((sum, { amount, price }) => sum - costOf(amount, price), inHundredths(total))
  return { num: inUnits(left), total: cost / 100, username, addtime }
}

const movesOf = (state: State, { id }: { id: number }) => state.stockMoves.filter(({ deliveryId }) => deliveryId === id)
const deliveredIn = (state: State, delivery: Delivery) => inUnits(-movesOf(state, delivery).reduce((sum, { amount }) => sum + amount, 0))
const surplusesOf = (state: State, { id }: Receipt) => state.surpluses.filter(({ receiptId }) => receiptId === id)
const lineOf = (state: State, { deliveryId }: Receipt) => lineWith(state, one(state.deliveries, deliveryId).lineId)

export function numIn({ params }: MemberCall) {
  const num = params.number('num', -1)
  if (num < 0) throw new Refusal('请输入数量')
  return num
}

/** Whoever leads the site signs for what was on its way to somebody who has left. */
function receives(state: State, person: Person, { receiverId }: Delivery) {
  const receiver = one(state.persons, receiverId)
  const receivers = isEmployed(state, receiver) ? [receiver] : leaderOf(state, receiver, true)
  return receivers.some(({ id }) => isSelf(state, person, id))
}

/** For its applicant, its approvers and receivers, and whoever looks after the company's materials. */
function seenLine(call: MemberCall, id: number) {
  const { state, person } = call
  const found = lineWith(state, id)
  const { request: { applicantId }, line } = found
  const isConcerned = [applicantId, ...line.steps.map(({ approverId }) => approverId)].some(id => isSelf(state, person, id))
    || state.deliveries.some(delivery => delivery.lineId === id && receives(state, person, delivery))
  if (!isConcerned && !looksAfter(state, person, applicantId)) throw new Refusal('您无权查看该申请')
  return found
}

function namedDelivery(call: MemberCall) {
  const { state, params } = call
  const { line } = seenLine(call, params.number('id'))
  const kind = params.number('type')
  return one(state.deliveries.filter(delivery => delivery.lineId === line.id && delivery.kind === kind), params.number('sid'))
}

function deliveryToReceive(call: MemberCall) {
  const delivery = namedDelivery(call)
  const { request } = lineWith(call.state, delivery.lineId)
  const { state, person } = call
  if (!receives(state, person, delivery) && !isSelf(state, person, request.applicantId)) throw new Refusal('该发货不由您签收')
  return delivery
}
