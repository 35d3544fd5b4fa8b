import { get, post, Reply, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { attachedFiles, fileUrls } from '../account/files'
import { companyOf, nameOf, type Person } from '../account/people'
import { mustUse } from '../organisation/menu'
import { projectsInView } from '../staff/memberProjects'
import { isSelf } from './applications'
import { colleagueWith } from './approvals'
import { inHundredths, inThousandths, inUnits, typeNamed, typesOf } from './stock'
import { ownSuppliers } from './suppliers'

declare module '../../state' {
  interface State {
    dispatches: Dispatch[]
    dispatchPurchases: DispatchPurchase[]
  }
}

/** Material that a site wants from the company, in the flow from before the store had a book. */
interface Dispatch {
  id: number
  applicantId: number
  projectId: number
  typeId: number
  num: number
  askedAt: string
  sent: (Deal & { isReceived: boolean })[]
}

/** An amount and its prices, in cents. */
interface Deal {
  num: number
  price: number
  total: number
}

/** What is to be bought for a site, by whom, and who accepts it there. */
interface DispatchPurchase {
  id: number
  projectId: number
  typeId: number
  num: number
  buyerId: number
  receiverId: number
  isFinished: boolean
  orders: Order[]
}

interface Order extends Deal {
  id: number
  supplierId: number
  ordererId: number
  orderedAt: string
  /** Once it has been accepted. */
  accepted?: { num: number; fileIds: number[] }
}

export const dispatch: Feature = {
  tables: ['dispatches', 'dispatchPurchases'],

  seed(state, { housing, foremanOnSite, managerOnSite, buyerOnSite }) {
    const ask = (days: number, { id: applicantId }: Person, material: string, num: number, sent: Dispatch['sent'] = []) =>
      state.add<Dispatch>(state.dispatches, {
        applicantId, projectId: housing.id, typeId: typeNamed(state, material).id, num, askedAt: state.ago(days), sent,
      })
    ask(30, managerOnSite, '碎石', 20, [{ num: 20, price: 11500, total: 230000, isReceived: true }])
    ask(6, foremanOnSite, '木方', 200, [{ num: 120, price: 1850, total: 222000, isReceived: false }])

    const buy = (buyer: Person, material: string, num: number, orders: Order[] = []) =>
      state.add<DispatchPurchase>(state.dispatchPurchases, {
        projectId: housing.id,
        typeId: typeNamed(state, material).id,
        num,
        buyerId: buyer.id,
        receiverId: managerOnSite.id,
        isFinished: false,
        orders,
      })
    buy(buyerOnSite, '扎丝', 50)
    buy(managerOnSite, '普通硅酸盐水泥', 10, [{
      id: state.newId(),
      supplierId: state.suppliers[0]!.id,
      ordererId: managerOnSite.id,
      orderedAt: state.ago(3),
      num: 4,
      price: 43000,
      total: 172000,
    }])
  },

  operations: [
    get('materialdealapply/apply', call => {
      const { state } = call
      return dispatchesFor(call).reverse().map(({ id, projectId, typeId, num, applicantId, askedAt, sent }) => {
        const left = leftOf(num, sent)
        return {
          ID: id,
          ...namesOf(state, { projectId, typeId }),
          ApplyCount: num,
          uname: nameOf(state, applicantId),
          ApplyTime: askedAt,
          num: left,
          IsOutFinish: !left && sent.every(({ isReceived }) => isReceived) ? 1 : 0,
        }
      })
    }),

    get('materialdealapply/one', call => {
      const { state, params } = call
      const { projectId, typeId, applicantId, sent } = one(dispatchesFor(call), params.number('id'))
      const { pname, mname } = namesOf(state, { projectId, typeId })
      return sent.map(({ num, price, total, isReceived }) => ({
        groupname: pname,
        typename: mname,
        OutCount: num,
        Price: price / 100,
        Total: total / 100,
        uname: nameOf(state, applicantId),
        Status: isReceived ? 1 : 0,
      }))
    }),

    post('materialdealapply/addmaterialdealout', call => {
      const { num, sent } = one(dispatchesFor(call), call.params.number('applyid'))
      sent.push({ ...dealIn(call, 'outcount', leftOf(num, sent)), isReceived: false })
      return new Reply(null, { message: '发货成功' })
    }),

    post('materiallib/addpost', call => {
      mustUse(call, 'shenqingcailiaodiaodu')
      const { state, person, params } = call
      const { id: projectId } = one(projectsInView(state, person), params.number('proid'))
      const num = params.number('materialcount')
      if (num <= 0) throw new Refusal('请输入数量')
      state.add<DispatchPurchase>(state.dispatchPurchases, {
        projectId,
        typeId: one(typesOf(state, person), params.number('materialid')).id,
        num,
        buyerId: colleagueWith(call, params.number('buyuserid'), projectId).id,
        receiverId: colleagueWith(call, params.number('receiveuserid'), projectId).id,
        isFinished: false,
        orders: [],
      })
    }),

    get('materiallib/materiallibbuy', call => {
      const { state } = call
      return purchasesFor(call).reverse().map(({ id, projectId, typeId, num, buyerId, receiverId, isFinished, orders }) => {
        const { pname, mname } = namesOf(state, { projectId, typeId })
        return {
          ID: id,
          proname: pname,
          tpyename: mname,
          MaterialCount: num,
          bname: nameOf(state, buyerId),
          rname: nameOf(state, receiverId),
          num: leftOf(num, orders),
          IsReceiveFinish: isFinished ? 1 : 0,
        }
      })
    }),

    post('materiallib/modifyapply', call => {
      purchaseToBuy(call, 'id').isFinished = true
    }),

    post('materiallib/addbuy', call => {
      const { state, person, params } = call
      const purchase = purchaseToBuy(call, 'applyid')
      if (purchase.isFinished) throw new Refusal('该采购已完成')
      const { id: supplierId } = one(ownSuppliers(call), params.number('suppplyid'))
      state.add<Order>(purchase.orders, {
        ...dealIn(call, 'materialcount', leftOf(purchase.num, purchase.orders)),
        supplierId,
        ordererId: person.id,
        orderedAt: state.now().format(TIME),
      })
    }),

    get('materiallib/one', call => {
      const { state, params } = call
      const { typeId, orders } = one(purchasesFor(call), params.number('id'))
      return orders.map(({ id, supplierId, num, price, total, ordererId, orderedAt, accepted }) => ({
        mid: id,
        typename: one(state.materialTypes, typeId).name,
        Company: one(state.suppliers, supplierId).name,
        MaterialCount: num,
        Price: price / 100,
        Total: total / 100,
        uname: nameOf(state, ordererId),
        BuyTime: orderedAt,
        Status: accepted ? 1 : 0,
      }))
    }),

    post('materialdealapply/addmaterialdealreceive', call => {
      const { state, person, params } = call
      const { purchase, order } = orderIn(call, 'applyid')
      if (!isSelf(state, person, purchase.receiverId)) throw new Refusal('该订单不由您验收')
      if (order.accepted) throw new Refusal('该订单已验收')
      const num = params.number('receivecount')
      const fileIds = attachedFiles(state, params)
      if (num <= 0 || num > order.num) throw new Refusal('不能超过当前最大数量!')
      if (!fileIds.length) throw new Refusal('请上传凭证')
      order.accepted = { num, fileIds }
    }),

    get('materialreceivephoto/one', call =>
      fileUrls(call.state, orderIn(call, 'materialreceiveid').order.accepted?.fileIds ?? []).map(url => ({ url }))),
  ],
}

const namesOf = (state: State, { projectId, typeId }: { projectId: number; typeId: number }) =>
  ({ pname: one(state.projects, projectId).name, mname: one(state.materialTypes, typeId).name })

const leftOf = (num: number, deals: Deal[]) => inUnits(deals.reduce((left, deal) => left - inThousandths(deal.num), inThousandths(num)))

/** The dispatches of the caller's company. */
function dispatchesFor(call: MemberCall) {
  mustUse(call, 'shenqingcailiaodiaodu')
  const { state, person } = call
  return state.dispatches.filter(({ applicantId }) => companyOf(state, one(state.persons, applicantId)) === companyOf(state, person))
}

function purchasesFor(call: MemberCall) {
  mustUse(call, 'shenqingcailiaodiaodu')
  const { state, person } = call
  return state.dispatchPurchases.filter(({ buyerId }) => companyOf(state, one(state.persons, buyerId)) === companyOf(state, person))
}

function purchaseToBuy(call: MemberCall, field: string) {
  const purchase = one(purchasesFor(call), call.params.number(field))
  if (!isSelf(call.state, call.person, purchase.buyerId)) throw new Refusal('只有采购人可以操作')
  return purchase
}

function orderIn(call: MemberCall, field: string) {
  const id = call.params.number(field)
  const purchase = purchasesFor(call).find(({ orders }) => orders.some(order => order.id === id))
  if (!purchase) throw new Refusal('记录不存在')
  return { purchase, order: one(purchase.orders, id) }
}

function dealIn({ params }: MemberCall, field: string, most: number): Deal {
  const num = params.number(field)
  if (num <= 0 || num > most) throw new Refusal('不能超过当前最大数量!')
  return { num, price: inHundredths(params.number('price')), total: inHundredths(params.number('total')) }
}
