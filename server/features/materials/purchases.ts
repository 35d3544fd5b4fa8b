import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, type Person } from '../account/people'
import { mustUse } from '../organisation/menu'
import { isSelf } from './applications'
import { deliver } from './receiving'
import { bringIn, inHundredths, inThousandths, typeNamed, typesOf } from './stock'
import { showVoucher, voucherIn, type Voucher } from './vouchers'

declare module '../../state' {
  interface State {
    purchaseTasks: PurchaseTask[]
    purchases: Purchase[]
  }
}

/** What somebody has been told to buy. */
export interface PurchaseTask {
  /** That of the material in the purchase request, if there was one. */
  id: number
  buyerId: number
  typeId: number
  num: number
  /** Where it may be bought, in cents for how much; 0 for what nobody has said. */
  supplierId: number
  price: number
  total: number
  remark: string
  givenAt: string
  isDone: boolean
  /** It goes to the site that has asked for it: the material in its request, and who receives it there. */
  site?: { lineId: number; receiverId: number }
}

/** What was bought, with its prices in cents. */
export interface Purchase extends Voucher {
  id: number
  buyerId: number
  /** The task, or the material of a request that was bought on site; 0 for what was put into store without either. */
  forId: number
  typeId: number
  source: string
  supplier: string
  num: number
  price: number
  total: number
  boughtAt: string
}

export const purchases: Feature = {
  tables: ['purchaseTasks', 'purchases'],

  seed(state, { buyerOnSite, managerOnSite, foremanOnSite }) {
    const [cementSupplier, wireSupplier] = state.suppliers
    const give = (days: number, { id: buyerId }: Person, material: string, num: number, hints: Partial<PurchaseTask> = {}) =>
      giveTask(state, {
        buyerId,
        typeId: typeNamed(state, material).id,
        num,
        supplierId: 0,
        price: 0,
        total: 0,
        remark: '',
        givenAt: state.ago(days),
        ...hints,
      })
    const forStore = give(8, buyerOnSite, '盘圆', 3, { supplierId: wireSupplier!.id, price: 392000, total: 1176000, remark: '要质保书' })
    const bought = { source: '安亭钢材市场', supplier: '嘉定安亭五金经营部', remark: '送货单已签', photos: [], boughtAt: state.ago(7) }
    buyFor(state, forStore, { ...bought, num: 3, price: 388000, total: 1164000 })
    forStore.isDone = true
    give(2, managerOnSite, '覆膜胶合板', 40)
    const { id: lineId, num } = state.materialRequests[2]!.lines[2]!
    give(0, buyerOnSite, '碎石', num, {
      supplierId: cementSupplier!.id, price: 16800, total: 252000, remark: '周五前到场', site: { lineId, receiverId: foremanOnSite.id },
    })
  },

  operations: [
    get('buyapply/buylist', call => {
      const isDone = call.params.number('status') === 1
      return ownTasks(call).filter(task => task.isDone === isDone).reverse().map(task => describeTask(call.state, task))
    }),

    get('buyapply/buy', call => {
      const task = namedTask(call, 'id')
      return { ...describeTask(call.state, task), buy: showPurchases(call.state, task) }
    }),

    post('buyapply/over', call => {
      namedTask(call, 'id').isDone = true
    }),

    post('buyapply/addbuy', call => {
      const task = namedTask(call, 'aid')
      if (task.isDone) throw new Refusal('该采购已完成')
      buyFor(call.state, task, purchaseIn(call))
    }),

    post('buyapply/addrepertory', call => {
      mustUse(call, 'cailiaoruku')
      const { state, person, params } = call
      const { id: typeId } = one(typesOf(state, person), params.number('typeid'))
      bringBought(state, keepPurchase(state, { buyerId: person.id, forId: 0, typeId, ...purchaseIn(call) }), '材料入库')
    }),

    get('buyapply/listrepertory', call => {
      mustUse(call, 'cailiaoruku')
      const { state, person } = call
      return state.purchases.filter(({ buyerId, forId }) => buyerId === person.id && !forId).reverse().map(purchase => ({
        typename: '材料入库',
        materialtypename: one(state.materialTypes, purchase.typeId).name,
        ...showPurchase(state, purchase),
      }))
    }),
  ],
}

/** A task is given once: whoever has got no answer sends it again. */
export function giveTask(state: State, given: Omit<PurchaseTask, 'id' | 'isDone'> & { id?: number }) {
  const known = state.purchaseTasks.find(({ id }) => id === given.id)
  return known ? Object.assign(known, given) : state.add<PurchaseTask>(state.purchaseTasks, { ...given, isDone: false })
}

type Bought = Omit<Purchase, 'id' | 'buyerId' | 'forId' | 'typeId'>

/** Whoever has sold it is offered the next time. */
export function keepPurchase(state: State, purchase: Omit<Purchase, 'id'>) {
  const { typeId, supplier: name } = purchase
  const { id: companyId } = companyOf(state, one(state.persons, purchase.buyerId))
  const isKnown = state.suppliers.some(supplier => supplier.companyId === companyId && supplier.name === name)
  if (name && !isKnown) state.add(state.suppliers, { companyId, name, address: '', contact: '', phone: '', typeId })
  return state.add<Purchase>(state.purchases, purchase)
}

/** What was bought is in store, or on its way to the site that has asked for it. */
function buyFor(state: State, { id: forId, buyerId, typeId, site }: PurchaseTask, bought: Bought) {
  const purchase = keepPurchase(state, { buyerId, forId, typeId, ...bought })
  const lot = bringBought(state, purchase, site ? '指定采购' : '采购入库')
  const { num, remark, photos, boughtAt: sentAt } = bought
  if (site) deliver(state, { ...site, kind: 0, remark, photos, sentAt }, [{ lot, num }])
}

const bringBought = (state: State, { buyerId, typeId, num, price, total, supplier, source, boughtAt: at }: Purchase, reason: string) =>
  bringIn(state, one(state.persons, buyerId), { typeId, amount: inThousandths(num), price, total, reason, supplier, source, at })

const ownTasks = ({ state, person }: MemberCall) => state.purchaseTasks.filter(({ buyerId }) => isSelf(state, person, buyerId))

function namedTask(call: MemberCall, field: string) {
  mustUse(call, 'caigouliebiao')
  return one(ownTasks(call), call.params.number(field))
}

export function purchaseIn({ state, params }: MemberCall): Bought {
  const [num, price, total] = ['num', 'price', 'total'].map(name => params.number(name)) as [number, number, number]
  if (num <= 0 || price < 0 || total < 0) throw new Refusal('请输入正确的数量和价格')
  return {
    source: params.text('source', ''),
    supplier: params.text('support_name', ''),
    num,
    price: inHundredths(price),
    total: inHundredths(total),
    ...voucherIn(state, params),
    boughtAt: state.now().format(TIME),
  }
}

const yuan = (cents: number) => (cents ? cents / 100 : '')

function describeTask(state: State, task: PurchaseTask) {
  return {
    id: task.id,
    typename: task.site ? '指定采购' : '采购入库',
    time: task.givenAt,
    materialtypename: one(state.materialTypes, task.typeId).name,
    num: task.num,
    company: state.suppliers.find(({ id }) => id === task.supplierId)?.name ?? '',
    price: yuan(task.price),
    total: yuan(task.total),
    remark: task.remark,
    status: task.isDone ? 3 : 1,
  }
}

/** What was bought for a task, or for a material that was asked for on site. */
export const showPurchases = (state: State, { id }: { id: number }) =>
  state.purchases.filter(({ forId }) => forId === id).map(purchase => showPurchase(state, purchase))

const showPurchase = (state: State, purchase: Purchase) => ({
  source: purchase.source,
  support_name: purchase.supplier,
  num: purchase.num,
  price: purchase.price / 100,
  total: purchase.total / 100,
  ...showVoucher(state, purchase),
  addtime: purchase.boughtAt,
})
